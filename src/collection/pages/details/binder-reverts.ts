import { inject, Service } from '@angular/core';
import type { CardLike, CardRef } from '#cards/core';
import {
  type Binder,
  CollectionService,
  findStoredEntry,
  getRefList,
  hasSameRefId,
} from '#collection/core';
import { UndoToastService } from '#ui';
import type { ChangedField } from './binder-changes';
import { putEntry } from './put-entry';

/** Takes single changes of a binder back to its saved state, each with an undo of its own. */
@Service()
export class BinderReverts {
  private readonly collection = inject(CollectionService);
  private readonly toasts = inject(UndoToastService);

  undoChangesDetail(id: string, field: ChangedField | 'featuredCard'): void {
    this.revert(id, `Reverted changes to '${field}'`, (binder, from) => ({
      ...binder,
      [field]: from[field],
    }));
  }

  /** Both rows of a changed printing revert the one entry that they stand for. */
  undoChangesCard(id: string, card: CardLike & CardRef): void {
    this.revert(id, `Reverted changes to ${card.name}`, (binder, from) => {
      const place = findStoredEntry(from, card) ?? card;
      return putEntry(
        binder,
        place,
        getRefList(from, place).find((entry) => hasSameRefId(entry, card)),
      );
    });
  }

  /** @param take Lays one part of another copy over the binder. */
  private revert(
    id: string,
    message: string,
    take: (binder: Binder, from: Binder) => Binder,
  ): void {
    const { query } = this.collection;
    const [before, head] = [query.getEntity(id), query.ui.getEntity(id)?.head];
    if (!before || !head) return;
    this.collection.restoreContent(take(before, head));
    void this.toasts.displayUndo(message, () => {
      const stored = query.getEntity(id);
      if (stored) this.collection.restoreContent(take(stored, before));
    });
  }
}
