import { Directive, input, numberAttribute, output } from '@angular/core';
import { DomEvents } from '#util';
import { ScopedTimer } from '../events';

/** A click that an impatient finger can't fire twice. */
@Directive({ selector: '[debouncedClick]', host: { '(click)': 'onClick($event)' } })
export class DebouncedClickDirective {
  /** Above 0, the first click passes and this many ms are deaf; else the last of a burst passes. */
  readonly debounced = input(500, { transform: numberAttribute });

  readonly debouncedClick = output<MouseEvent>();

  private readonly timer = new ScopedTimer();

  protected onClick(event: MouseEvent): void {
    DomEvents.stopPropagation(event);
    const ms = this.debounced();
    if (ms <= 0) {
      this.timer.start(-ms, () => this.debouncedClick.emit(event));
    } else if (!this.timer.pending) {
      this.timer.start(ms);
      this.debouncedClick.emit(event);
    }
  }
}
