/*
 * Waits until the rights to a page's deck have settled and then moves its sideboard into ideas, at
 * most once for each deck id that arrives. A hint follows an actual conversion after a delay. A
 * newer deck id cancels whatever is still waiting for the earlier one.
 */
import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, EMPTY, filter, switchMap, take, timer } from 'rxjs';
import { DecksService, sideboardToIdeas } from '#decks/core';
import { HintsService, html, PromptsService } from '#ui';
import type { OpenDeck } from './open-deck';

const HINT = 'decks_commander_migrate_sb_to_ideas';
const SETTLING_MS = 100;
const HINT_DELAY_MS = 1500;

/** Turns the sideboard of each commander deck that a page opens into ideas, as an unsaved edit. */
export function convertSideboards(open: OpenDeck): void {
  const decks = inject(DecksService);
  const hints = inject(HintsService);
  const prompts = inject(PromptsService);

  // The prompt's promise resolves on proceeding and rejects otherwise, so both outcomes need a
  // handler: the first dismisses the hint, the second resets it.
  const explain = () =>
    prompts
      .verifyProceed({
        header: 'Sideboard is now Ideas',
        proceedLabel: 'Got it.',
        cancelLabel: 'Remind me later',
        // prettier-ignore
        message: html`<p>Commander-style decks now use "Ideas" for keeping track of your maybe-board/extra cards. Same feature, new cool name.</p><p><i>We've updated your deck. See the changes and save them using the actions buttons above.</i></p><p>You can also use <strong>Ideas</strong> to see & browse <strong>recommended cards</strong> as you brew.</p>`,
      })
      .then(
        () => hints.dismiss(HINT),
        () => hints.reset(HINT),
      );

  // The rights can still describe the previous deck just after a change, hence the comparison of
  // ids. Taking one match keeps later changes of the rights from converting again.
  open.deckId$
    .pipe(
      switchMap((deckId) =>
        open.right$.pipe(
          debounceTime(SETTLING_MS),
          filter(({ id, mayEdit }) => mayEdit && id === deckId),
          take(1),
          switchMap(({ id }) => {
            const deck = decks.query.getEntity(id);
            const zones = deck && sideboardToIdeas(deck);
            if (!zones) return EMPTY;
            decks.updateDeck({ id, ...zones });
            return open.whileCurrent(timer(HINT_DELAY_MS)).pipe(take(1));
          }),
        ),
      ),
      takeUntilDestroyed(),
    )
    .subscribe(() => void hints.show(HINT, explain));
}
