import { computed, DestroyRef, effect, inject, untracked } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { ActiveBinderService, CollectionService, type EntryRef } from '#collection/core';
import { NamedOutletService } from '#navigation';
import { ignoreCancel, PromptsService, ScopedTimer } from '#ui';
import { Booleans } from '#util';
import { BINDER_ROUTES } from '../binder-routes';
import { RoutedBinder } from '../routed-binder';

const NOTES_PAUSE_MS = 500;

/** Locks and unlocks the page's binder, and saves or discards its edits. Needs an injection context. */
export class EditMode {
  private readonly collection = inject(CollectionService);
  private readonly outlets = inject(NamedOutletService);
  private readonly prompts = inject(PromptsService);
  private readonly routed = inject(RoutedBinder);
  private readonly active = inject(ActiveBinderService);
  private readonly isUnlocked = toSignal(this.active.editing$, { initialValue: false });
  private readonly notesTimer = new ScopedTimer();
  /** Notes that are being typed, with the entry that they were typed for. */
  private notes?: { binderId: string; entry: EntryRef; text: string | null };

  readonly editing = computed(() => this.routed.canEdit() && this.isUnlocked());
  readonly editing$ = toObservable(this.editing);
  readonly dirty = toSignal(this.active.dirty$, { initialValue: false });

  constructor() {
    const route = inject(ActivatedRoute);
    effect(() => {
      const [id, canEdit] = [this.routed.id(), this.routed.canEdit()];
      const editing = canEdit && Booleans.isTrueProperty(route.snapshot.queryParamMap.get('edit'));
      if (id) untracked(() => this.collection.updateBinderUI(id, { editing }));
    });
    inject(DestroyRef).onDestroy(() => this.writeNotes());
  }

  /** Changes the lock alone: edits stay as they are, unsaved. */
  setEditing(editing: boolean): void {
    const id = this.routed.id();
    if (id && this.routed.canEdit()) this.collection.updateBinderUI(id, { editing });
  }

  save(): void {
    const id = this.routed.id();
    if (!id || !this.routed.canEdit()) return;
    this.writeNotes();
    void this.collection.commitChanges(id);
    this.setEditing(false);
  }

  async editBinderCancel(): Promise<void> {
    const id = this.routed.id();
    if (!id) return;
    this.writeNotes();
    if (!this.collection.isDirty(id)) return this.setEditing(false);
    await this.prompts
      .verifyProceed({
        header: 'Discard changes?',
        subHeader: 'Your binder will be reverted to its latest saved state.',
      })
      .then(() => {
        this.collection.discardChanges(id);
        this.setEditing(false);
      }, ignoreCancel);
  }

  openEditPane(...segment: [] | ['changes']): void {
    const id = this.routed.id();
    if (id && this.routed.canEdit())
      void this.outlets.navigate(BINDER_ROUTES.details(id, ...segment));
  }

  /** Writes an entry's notes once the typing pauses. */
  typeNotes(entry: EntryRef, text: string | null): void {
    const binderId = this.routed.id();
    if (this.notes?.entry.refId !== entry.refId) this.writeNotes();
    this.notes = binderId ? { binderId, entry, text } : undefined;
    this.notesTimer.start(NOTES_PAUSE_MS, () => this.writeNotes());
  }

  writeNotes(): void {
    if (!this.notes) return;
    const { binderId, entry, text } = this.notes;
    this.notes = undefined;
    this.collection.updateBinderCardDetails(binderId, entry, { notes: text }, { deleteNils: true });
  }
}
