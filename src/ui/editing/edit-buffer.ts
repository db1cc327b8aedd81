import { computed, DestroyRef, DOCUMENT, inject, type Signal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent, merge } from 'rxjs';
import type { Nil } from '#util';
import { ScopedTimer } from '../events';

export interface EditBufferOptions<Item> {
  /** The stored item. It must follow the store without delay, or a written text would flicker. */
  stored: Signal<Item | Nil>;
  /** Writes the edited fields, and no others. */
  write(fields: Partial<Item> & { id: string }): void;
  /** The pause after the last edit, in milliseconds. */
  delay: number;
}

/**
 * Holds what was typed into a form until there is a pause, and lays it over each new copy of the
 * stored item meanwhile. It also writes when its page closes or is hidden, and before whatever may
 * save, discard or replace the item: a press, a key with Ctrl or Cmd, or a field that loses the
 * focus. Needs an injection context.
 */
export class EditBuffer<Item extends { id: string }> {
  private readonly timer = new ScopedTimer();
  private readonly unwritten = signal<(Partial<Item> & { id: string }) | null>(null);

  /** The item as the form shows it. */
  readonly value = computed((): Item | undefined => {
    const [stored, fields] = [this.options.stored(), this.unwritten()];
    return stored && stored.id === fields?.id ? { ...stored, ...fields } : (stored ?? undefined);
  });

  constructor(private readonly options: EditBufferOptions<Item>) {
    const document = inject(DOCUMENT);
    // In the capture phase, so that the edit is in the store before that is persisted.
    const on = <E extends Event>(type: string) =>
      fromEvent<E>(document.defaultView ?? document, type, { capture: true });
    merge(
      on('pagehide'),
      on('visibilitychange').pipe(filter(() => document.hidden)),
      on('focusout'),
      on('pointerdown'),
      on<KeyboardEvent>('keydown').pipe(filter(({ ctrlKey, metaKey }) => ctrlKey || metaKey)),
    )
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.flush());
    inject(DestroyRef).onDestroy(() => this.flush());
  }

  set(fields: Partial<Item>): void {
    const id = this.options.stored()?.id;
    if (!id) return;
    if (this.unwritten()?.id !== id) this.flush();
    this.unwritten.update((earlier) => ({ ...earlier, ...fields, id }));
    this.timer.start(this.options.delay, () => this.flush());
  }

  /** Writes now. Call it before anything that reads the stored item, such as a commit. */
  flush(): void {
    const fields = this.unwritten();
    this.drop();
    if (fields) this.options.write(fields);
  }

  /** Forgets what has not been written yet. */
  drop(): void {
    this.timer.cancel();
    this.unwritten.set(null);
  }
}
