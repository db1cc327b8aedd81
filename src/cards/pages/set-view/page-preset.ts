import { computed, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { distinctUntilChanged, type Observable, skip } from 'rxjs';
import { signalOf } from '#platform';

/** A stored choice for which one page may open with a value of its own, without storing that. */
export class PagePreset<T> {
  private readonly preset = signal<T | undefined>(undefined);

  readonly value;

  constructor(
    stored$: Observable<T>,
    private readonly store: (value: T) => void,
    preset?: T,
  ) {
    const stored = signalOf(stored$);
    this.value = computed(() => this.preset() ?? stored());
    this.preset.set(preset);
    stored$
      .pipe(distinctUntilChanged(), skip(1), takeUntilDestroyed())
      .subscribe(() => this.preset.set(undefined));
  }

  choose(value: T): void {
    this.preset.set(undefined);
    this.store(value);
  }
}
