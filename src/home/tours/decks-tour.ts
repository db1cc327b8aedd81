/*
 * Loads the sample deck, then ties the steps to the services that act on it. The hooks turn
 * editing on and borrow the display modes, and `finished` undoes both before it goes home.
 */
import { inject, Injector, runInInjectionContext } from '@angular/core';
import { catchError, EMPTY, firstValueFrom, take } from 'rxjs';
import { ACCESS_ACTIONS, AccessService, Environment } from '#core';
import { type Deck, DecksService } from '#decks/core';
import type { TourOptions } from '#ui';
import { Timer } from '#util';
import { BorrowedDeckModes } from './borrowed-deck-modes';
import { decksTourSteps } from './decks-tour-steps';
import { TourNavigation } from './tour-navigation';

/**
 * The tour of the deck editor, its tools and the list of decks; none if the sample deck can't be
 * loaded. Needs an injection context.
 */
export async function decksTour(): Promise<TourOptions | undefined> {
  // Both are taken before the first `await`, after which the injection context is gone. The
  // injector brings it back for `optionsFor`.
  const [decks, injector] = [inject(DecksService), inject(Injector)];
  const deck$ = decks.loadDeck(Environment.TOUR_DECK_ID, { errorOnFail: true });
  const deck = await firstValueFrom(deck$).catch(() => undefined);
  if (!deck) return undefined;

  // A head start for the deck's page, which reports a failure itself.
  const populated$ = decks.populateDeck$(deck).pipe(
    take(1),
    catchError(() => EMPTY),
  );
  void Timer.fn(() => populated$.subscribe());
  return runInInjectionContext(injector, () => optionsFor(deck));
}

function optionsFor({ id }: Deck): TourOptions {
  const decks = inject(DecksService);
  const canGroup = inject(AccessService).can(ACCESS_ACTIONS.decks.GROUP_CARDS_BY_TAGS);
  // Notes the user's own modes as it is built, so it has to exist before a hook changes them.
  const modes = new BorrowedDeckModes();
  const navigation = new TourNavigation();
  const setEditing = (editing: boolean) => {
    // The deck may have left the store by the time a timer or the end of the tour gets here.
    if (decks.query.hasEntity(id)) decks.updateDeckUI(id, { editing });
  };

  const steps = decksTourSteps({
    menu: navigation.menuHooks,
    firstGroup: {
      beforeShow: () => navigation.closeMenuAndWait(1000),
      afterShow: () => navigation.timers.after(1000, () => setEditing(true)),
    },
    display: { afterShow: () => modes.showDisplayModes(), beforeHide: () => modes.restore() },
    grouping: { afterShow: () => modes.showGroupByTags(), beforeHide: () => modes.restore() },
  });
  return {
    steps: steps.filter(({ name }) => canGroup || name !== 'decklist_tools_grouping'),
    waitingTime: 750,
    navigate: navigation.navigate,
    beforeNext: () => navigation.allowSwipe(false),
    // `goHome` cancels the pending timers before its first wait, so a late `setEditing(true)`
    // can't follow the reset.
    finished: () => {
      modes.restore();
      setEditing(false);
      return navigation.goHome();
    },
  };
}
