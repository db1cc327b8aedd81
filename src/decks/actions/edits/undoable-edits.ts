import { inject, Service } from '@angular/core';
import { DecksService } from '#decks/core';
import { transaction } from '#platform';
import { UndoToastService } from '#ui';
import type { Nil } from '#util';

/** Makes an edit of a deck and offers to undo it. */
@Service()
export class UndoableEdits {
  private readonly decks = inject(DecksService);
  private readonly toasts = inject(UndoToastService);

  /**
   * `edit` runs at once, in one transaction, and its result is returned. An edit that changed
   * nothing, or whose message is nil, shows no toast. `onUndo` runs after the deck was restored.
   */
  run<Result>(
    deckId: string,
    edit: () => Result,
    message: string | ((result: Result) => string | Nil),
    onUndo?: () => unknown,
  ): Result {
    const before = this.decks.query.getEntity(deckId);
    const { result, undo } = this.decks.editUndoably(deckId, edit);
    const text = typeof message === 'string' ? message : message(result);
    if (text && before !== this.decks.query.getEntity(deckId)) {
      void this.toasts.displayUndo(text, () =>
        transaction(() => {
          undo();
          onUndo?.();
        }),
      );
    }
    return result;
  }
}
