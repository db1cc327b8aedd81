import { computed } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RoutedDeck } from '#decks/components';
import { PLAYED_ZONES } from '#decks/core';
import { countUnloaded } from '#decks/sharing';

/** The route's deck with its cards, followed through its edits. Needs an injection context. */
export class FollowedDeck {
  private readonly routed = new RoutedDeck();
  private readonly populated = toSignal(this.routed.populated$());

  /** Nothing while the cards of another deck than the last are still on their way. */
  readonly deck = computed(() => {
    const deck = this.populated();
    return deck?.id === this.routed.id() ? deck : undefined;
  });
  /** There is no such deck, or it could not be fetched. */
  readonly hasFailed = this.routed.hasFailed;
  /** The copies of main deck and sideboard whose cards could not be loaded. */
  readonly unloaded = computed(() => countUnloaded(this.deck() ?? {}, PLAYED_ZONES));

  retry(): void {
    this.routed.retry();
  }
}
