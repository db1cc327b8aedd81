import { Directive } from '@angular/core';
import { DomEvents } from '#util';

/** Keeps clicks, long presses and the context menu from whatever lies around its element. */
@Directive({
  selector: '[stopClick]',
  host: { '(click)': 'stop($event)', '(press)': 'stop($event)', '(contextmenu)': 'stop($event)' },
})
export class StopClickDirective {
  protected stop(event: Event): void {
    DomEvents.stopPropagation(event);
  }
}
