/*
 * Keeps the lock of the routed binder and the notes being typed into its entries. Typing goes to a
 * buffer that writes after a pause, and saving, cancelling or changing to another entry flushes it
 * early. The lock itself lives in the collection's UI state, so it is changed there and read back
 * through the active binder.
 */
import { computed, effect, inject, signal, untracked } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { ActiveBinderService, CollectionService, type EntryRef } from '#collection/core';
import { NamedOutletService } from '#navigation';
import { EditBuffer, ignoreCancel, PromptsService } from '#ui';
import { Booleans } from '#util';
import { BINDER_ROUTES } from '../binder-routes';
import { RoutedBinder } from '../routed-binder';

const NOTES_PAUSE_MS = 500;

/** An entry whose notes are being typed, under its id. */
interface NotedEntry {
  id: string;
  binderId: string;
  entry: EntryRef;
  text?: string | null;
}

/** Locks and unlocks the page's binder, and saves or discards its edits. Needs an injection context. */
export class EditMode {
  private readonly collection = inject(CollectionService);
  private readonly outlets = inject(NamedOutletService);
  private readonly prompts = inject(PromptsService);
  private readonly routed = inject(RoutedBinder);
  private readonly active = inject(ActiveBinderService);
  private readonly isUnlocked = toSignal(this.active.editing$, { initialValue: false });
  private readonly noted = signal<NotedEntry | null>(null);
  private readonly notes = new EditBuffer<NotedEntry>({
    stored: this.noted,
    write: ({ text }) => this.storeNotes(text),
    delay: NOTES_PAUSE_MS,
  });

  /**
   * Both must hold: if the binder is marked as unlocked but the user may not edit it, this is
   * still false.
   */
  readonly editing = computed(() => this.routed.canEdit() && this.isUnlocked());
  readonly editing$ = toObservable(this.editing);
  readonly dirty = toSignal(this.active.dirty$, { initialValue: false });

  constructor() {
    const route = inject(ActivatedRoute);
    // Sets the lock anew when the id or the right to edit changes: open only if the query
    // parameter "edit" asks for it and editing is allowed. The update is untracked, so that reads
    // inside it can't start the effect again.
    effect(() => {
      const [id, canEdit] = [this.routed.id(), this.routed.canEdit()];
      const editing = canEdit && Booleans.isTrueProperty(route.snapshot.queryParamMap.get('edit'));
      if (id) untracked(() => this.collection.updateBinderUI(id, { editing }));
    });
  }

  /** Changes the lock alone: edits stay as they are, unsaved. */
  setEditing(editing: boolean): void {
    const id = this.routed.id();
    if (id && this.routed.canEdit()) this.collection.updateBinderUI(id, { editing });
  }

  save(): void {
    const id = this.routed.id();
    if (!id || !this.routed.canEdit()) return;
    // Has to come before the commit, which would otherwise miss what was typed in the last 500 ms.
    this.writeNotes();
    void this.collection.commitChanges(id);
    this.setEditing(false);
  }

  async editBinderCancel(): Promise<void> {
    const id = this.routed.id();
    if (!id) return;
    // Flushed first so that fresh notes count as a change below. A binder without changes is then
    // locked without a question; if the prompt is cancelled, the edits stay and it remains
    // unlocked.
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
    if (!binderId) return;
    const id = entry.refId ?? entry.id;
    // The buffer holds one text, and storeNotes takes its target from the noted entry. Typing in A
    // and 200 ms later in B must therefore write A's text before B takes its place.
    if (this.noted()?.id !== id) this.writeNotes();
    this.noted.set({ id, binderId, entry });
    this.notes.set({ text });
  }

  writeNotes(): void {
    this.notes.flush();
  }

  /**
   * The noted entry is set before any text reaches the buffer, so it is present here. Its own
   * binder id is used, as the route may have moved on since the typing.
   */
  private storeNotes(notes: string | null = null): void {
    const { binderId, entry } = this.noted()!;
    this.collection.updateBinderCardDetails(binderId, entry, { notes }, { deleteNils: true });
  }
}
