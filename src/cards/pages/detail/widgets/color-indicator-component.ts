/*
 * Draws a round dot for a set of colours, with the title and background that colorIndicatorOf
 * works out, and draws nothing if that gives no result. The title doubles as the label for screen
 * readers.
 */
import { booleanAttribute, Component, computed, input, numberAttribute } from '@angular/core';
import type { Nil } from '#util';
import { colorIndicatorOf } from './color-indicator';

@Component({
  selector: 'qv-color-indicator',
  template: `
    @if (indicator(); as dot) {
      <abbr
        role="img"
        [title]="dot.title"
        [attr.aria-label]="dot.title"
        [style.background]="dot.background"
        [style.width.px]="size()"
      ></abbr>
    }
  `,
  styles: `
    abbr {
      display: inline-block;
      aspect-ratio: 1;
      margin-inline-end: 6px;
      border-radius: 50%;
      box-shadow:
        0 0 0 1px var(--q-on-mana),
        var(--q-shadow-card);
      vertical-align: -1px;
    }
  `,
  host: { '[style.white-space]': "wrap() ? 'normal' : 'nowrap'" },
})
export class ColorIndicatorComponent {
  readonly colors = input<string | readonly (string | Nil)[] | Nil>();
  /**
   * The transforms let plain attributes be used: size="20" becomes the number 20, and a bare wrap
   * attribute counts as true.
   */
  readonly size = input(13, { transform: numberAttribute });
  readonly wrap = input(false, { transform: booleanAttribute });

  protected readonly indicator = computed(() => colorIndicatorOf(this.colors()));
}
