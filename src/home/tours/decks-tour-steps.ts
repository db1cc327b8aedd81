/*
 * Lists the steps of the deck tour in the order they are shown, with the route each one needs. It
 * holds no state and calls no service: whatever a step has to do comes in through `hooks`, which
 * `decksTour` builds. The tour starts at the side menu, goes through the sample deck with its
 * tools page closed, then through the segments of that tools page, and ends at the list of decks
 * and the form for a new one.
 */
import { Environment } from '#core';
import type { TourStepConfig, TourStepHooks } from '#ui';
import { FORM_EXTRAS, outletsRoute, TOUR_EXTRAS } from './tour-navigation';

/**
 * Each key belongs to exactly one step: `menu` to the menu entry, `firstGroup` to the first card
 * group, `display` and `grouping` to the tools of those names. The hooks are spread last, so they
 * would win over a field of the same name in the step.
 */
type Hooks = Record<'menu' | 'firstGroup' | 'display' | 'grouping', TourStepHooks>;

/** The sample deck's page; with a segment, the tools page stands beside it on that segment. */
function deckPage(segment?: string) {
  const id = Environment.TOUR_DECK_ID;
  // `deckPage('groups')` puts `['decks', 'decklist-tools', id, 'groups']` in the detail outlet.
  // `deckPage()` gives null, which closes that outlet, so the deck stands alone.
  const detail = segment ? ['decks', 'decklist-tools', id, segment] : null;
  // Meant to be spread into a step, which then adds its own name, texts and hooks.
  return {
    route: outletsRoute(['decks', 'deckbuilder-tour', id], detail),
    routeExtras: TOUR_EXTRAS,
  };
}

/**
 * The names are more than labels: `decksTour` finds the grouping step by its name to leave it out
 * for users without the right to group by tags. Renaming it here alone would show them the step
 * after all.
 */
export function decksTourSteps(hooks: Hooks): TourStepConfig[] {
  // Closes the detail outlet too, so the tools page or the form is gone when a step returns to the
  // list.
  const overview = outletsRoute(['decks']);
  // Two steps in a row share this route: the form opens beside the list and stays for both the
  // name and the format.
  const form = {
    route: outletsRoute(['decks'], ['decks', 'decklist-add']),
    routeExtras: FORM_EXTRAS,
  };
  // The order matters to the hooks. The first card group comes right after the menu step, as its
  // hook closes the menu and later turns editing on. The display step comes before the grouping
  // step, and each puts the user's own modes back when it is hidden, so neither starts from what
  // the other has changed.
  return [
    {
      name: 'menu_my-decks',
      selector: '#menu_my-decks',
      title: 'Build decks, your way',
      text:
        'Get recommended cards. View charts & in-depth analysis. Playtest anywhere. Even ' +
        'see & restore previous versions of your decks.',
      ...hooks.menu,
    },
    {
      name: 'card-group--0',
      ...deckPage(),
      title: 'Craft with joy',
      text: 'Edit and add cards to your decks using our intuitive interface.',
      stepDefaultPosition: 'top',
      ...hooks.firstGroup,
    },
    {
      name: 'command_zone',
      selector: '#decklist_command_zone',
      ...deckPage(),
      title: 'Commanders & companions',
      text:
        'Build for all major formats, including those with commanders, companions and ' +
        'competitive rules.',
      stepDefaultPosition: 'bottom',
    },
    {
      name: 'decklist_edit_unlock',
      ...deckPage(),
      title: 'Unlock to edit',
      text: "Unlock your deck to edit/add/search all cards and tokens, save when you're done.",
    },
    {
      name: 'decklist_view_search',
      ...deckPage(),
      title: 'Add / find cards',
      text: 'Search for new or existing cards in decks, using the quick filters bar.',
    },
    {
      name: 'decklist_view_search_filters',
      ...deckPage(),
      title: 'Advanced search',
      text: 'Powerful filters allow you to find new or specific cards as quickly as possible.',
    },
    {
      name: 'decklist_view_header',
      ...deckPage(),
      title: 'Stats and more',
      text: 'Quickly view stats, prices, and general information about your deck.',
      stepDefaultPosition: 'bottom',
    },
    {
      name: 'decklist_view_share',
      ...deckPage(),
      title: 'Share with ease',
      text: 'Ready to show off? Send your decks to friends with the tap of a finger.',
    },
    {
      name: 'decklist_view_zone_main',
      ...deckPage(),
      title: 'Room to brew',
      text: 'Individual sections for maindeck, sideboard, ideas, and tools.',
    },
    {
      name: 'decklist_view_zone_maybe',
      ...deckPage(),
      title: 'Get ideas',
      text: 'Recommendations based on the cards in your deck. Powered by our extensive database.',
    },
    {
      name: 'decklist_view_tools',
      ...deckPage(),
      title: 'Advanced analysis and tools',
      text:
        'View charts, simulate/playtest, switch to visual (full-card) view, or see needed ' +
        'cards to complete a deck.',
    },
    {
      name: 'decklist_tools_explore',
      selector: '#decklist_tools_explore',
      ...deckPage('general'),
      title: 'Feel the power',
      text: 'Dig deeper into your decks with our simulator, charts, and analysis.',
      stepDefaultPosition: 'top',
    },
    {
      name: 'decklist_tools_display',
      selector: '#decklist_tools_display',
      ...deckPage('display'),
      title: 'Customize your experience',
      text:
        'Use visual display modes to experience decks in all beautiful glory, group similar ' +
        'cards, and highlight gaps in your collection.',
      stepDefaultPosition: 'bottom',
      ...hooks.display,
    },
    {
      name: 'decklist_tools_grouping',
      selector: '#decklist_tools_grouping',
      ...deckPage('groups'),
      title: 'Use custom groups & tags',
      text: 'Group and reorder cards with custom tags & labels.',
      stepDefaultPosition: 'bottom',
      ...hooks.grouping,
    },
    {
      name: 'decklist_tools_general',
      selector: '#decklist_tools_general',
      ...deckPage('general'),
      title: 'Utilities for every task',
      text: 'Deck actions and utilities to break down, explore ideas, and share with ease.',
      stepDefaultPosition: 'bottom',
    },
    {
      name: 'decklist_tools_needed_cards',
      selector: '#decklist_tools_needed_cards',
      ...deckPage('needed cards'),
      title: 'Finish your list',
      text: 'The needed cards analyzer will complete your decks quickly.',
      stepDefaultPosition: 'bottom',
    },
    {
      name: 'decks_create',
      route: overview,
      title: 'Create new decks',
      text:
        'You can start by creating a new deck, or importing a shared link, text, or Top-8 ' +
        'result.',
    },
    {
      name: 'decklist_add_name',
      ...form,
      title: 'Enter details',
      text: 'Give your deck a name, description, and set custom tags.',
    },
    {
      name: 'decklist_add_format',
      ...form,
      title: 'Enter details',
      text: 'Choose a play style / format to control specific deck-builder features.',
    },
    {
      name: 'decks_filter',
      route: overview,
      title: 'Search and filter',
      text: "Quickly find decks you've saved, or decks using specific cards, using the search bar.",
    },
    {
      name: 'decks_filter_tags',
      route: ['decks'],
      title: 'Tag and organize',
      text: "Use tags and format filters to see only the decks you've selected.",
    },
  ];
}
