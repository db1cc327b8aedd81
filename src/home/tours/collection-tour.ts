/*
 * Builds the options of the collection tour: its steps, how it moves between pages and what
 * happens around each step. One `TourNavigation` is shared by the options and the step hooks, so
 * that ending the tour also cancels a wait a hook has begun. The tour opens the side menu first,
 * then visits the overview, the form for a new binder, the sample binder and the overview again.
 * Finishing leads home.
 */
import { inject } from '@angular/core';
import { Environment } from '#core';
import { TourLogger, type TourOptions, type TourStepConfig } from '#ui';
import { FORM_EXTRAS, outletsRoute, TOUR_EXTRAS, TourNavigation } from './tour-navigation';

/** The tour of the collection, the new-binder form and a binder. Needs an injection context. */
export function collectionTour(): TourOptions {
  const logger = inject(TourLogger);
  // Made anew for each run, since it remembers that its tour has ended and never resets that.
  const navigation = new TourNavigation();
  return {
    steps: stepsOf(navigation),
    waitingTime: 850,
    navigate: navigation.navigate,
    // Switches the menu swipes off before every step forward. Repeating it does no harm, and
    // `goHome` switches them on again at the end.
    beforeNext: () => {
      logger.debug('before next');
      return navigation.allowSwipe(false);
    },
    beforePrev: () => logger.debug('before prev'),
    // The message is logged only once the way home is complete; if that fails, the error goes to
    // the caller instead.
    finished: async () => {
      await navigation.goHome();
      logger.debug('tour finished');
    },
  };
}

function stepsOf(navigation: TourNavigation): TourStepConfig[] {
  const overview = outletsRoute(['collection']);
  // The list stays in the primary outlet while the form opens in the detail outlet. The extras
  // keep the form's route out of the address bar.
  const form = {
    route: outletsRoute(['collection'], ['collection', 'binder-add']),
    routeExtras: FORM_EXTRAS,
  };
  // Without a second argument the detail outlet is closed, so the form disappears when the binder
  // opens.
  const binder = {
    route: outletsRoute(['collection', Environment.TOUR_BINDER_ID]),
    routeExtras: TOUR_EXTRAS,
  };
  return [
    {
      name: 'menu_my-cards',
      selector: '#menu_my-cards',
      title: 'Your cards, our powerful search',
      text:
        'From any page, access your entire inventory of cards, search, track prices, and ' +
        'discover new ideas.',
      ...navigation.menuHooks,
    },
    {
      name: 'binder_create',
      route: overview,
      title: 'Create new binders',
      text: 'You can start by creating a new binder, or using one of our three included options.',
      // The step before has opened the side menu. It must be closed and out of the way before this
      // step points at the page; ending the tour cuts the 500 ms short.
      beforeShow: () => navigation.closeMenuAndWait(500),
    },
    {
      name: 'binder_add_name',
      ...form,
      title: 'Enter details',
      text: 'Give your binder a name, description, and set custom tags.',
    },
    {
      name: 'binder_choose_type',
      ...form,
      title: 'Purpose your binder',
      text: 'Choose a category/type to control specific collection features.',
    },
    {
      name: 'binder_edit_details',
      ...binder,
      title: 'Unlock to edit',
      text: 'Unlock your binder to edit/add/search all cards in the game of Magic.',
    },
    {
      name: 'binder_view_search',
      ...binder,
      title: 'Add / find cards',
      text: 'Search for new or existing cards in binders, using the quick filters bar.',
    },
    {
      name: 'binder_view_search_filters',
      ...binder,
      title: 'Advanced search',
      text: 'Powerful filters allow you to find new or specific cards as quickly as possible.',
    },
    {
      name: 'binder_view_header',
      ...binder,
      title: 'Stats and more',
      text: 'Quickly view stats, prices, and general information.',
      stepDefaultPosition: 'bottom',
    },
    {
      name: 'binder_view_share',
      ...binder,
      title: 'Share with ease',
      text: 'Send your binders to friends or trade partners with the tap of a finger.',
    },
    {
      name: 'binder_filter',
      route: overview,
      title: 'Search and filter',
      text: "Quickly find binders you've created, or locate specific cards, using the search bar.",
    },
    {
      name: 'tools_quick_search',
      route: overview,
      title: 'Find your cards, anywhere',
      text:
        'Tap this icon (or swipe from right to left) to open the quick-search panel. Search ' +
        'to locate your cards anywhere in your collection.',
      stepDefaultPosition: 'top',
    },
  ];
}
