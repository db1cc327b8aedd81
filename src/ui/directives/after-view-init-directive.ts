/*
 * Emits the host's ElementRef from Angular's view hook, either at once or after the given number
 * of milliseconds.
 */
import {
  type AfterViewInit,
  Directive,
  ElementRef,
  inject,
  input,
  numberAttribute,
  output,
} from '@angular/core';
import { ScopedTimer } from '../events';

/** Tells once that its element has been drawn. */
@Directive({ selector: '[afterViewInit]' })
export class AfterViewInitDirective implements AfterViewInit {
  readonly afterViewInitDelay = input(0, { transform: numberAttribute });
  readonly afterViewInit = output<ElementRef<HTMLElement>>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly timer = new ScopedTimer();

  ngAfterViewInit(): void {
    const emit = () => this.afterViewInit.emit(this.host);
    // A delay of 0 emits synchronously within the hook. Text that isn't a number becomes NaN,
    // which is falsy too.
    if (this.afterViewInitDelay()) this.timer.start(this.afterViewInitDelay(), emit);
    else emit();
  }
}
