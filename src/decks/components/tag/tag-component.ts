/*
 * Draws a small badge around projected content, turning two colour inputs into host styles: the
 * background is resolved first, and the text colour is then worked out against it.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { readableTextColor } from '#ui';
import type { Nil } from '#util';

/** The badge of one tag. Its colours are colour codes, or names of Ionic's palette. */
@Component({
  selector: 'qv-tag',
  template: '<ng-content />',
  styles: `
    :host {
      display: inline-block;
      padding: 1px 6px;
      border-radius: var(--q-round-s);
      box-shadow: inset 0 0 0 1px var(--q-line);
      font-size: var(--q-type-small);
      font-weight: 500;
      line-height: 1rem;
      white-space: nowrap;
    }
    :host(.bold) {
      font-weight: 700;
    }
  `,
  host: {
    '[class.bold]': 'bold()',
    '[style.color]': 'text()',
    '[style.background-color]': 'background()',
  },
})
export class TagComponent {
  readonly color = input<string | Nil>();
  readonly backgroundColor = input<string | Nil>();
  readonly bold = input(false, { transform: booleanAttribute });

  /**
   * The fallback uses || rather than ??, so an empty string takes the default too.
   */
  protected readonly background = computed(() => cssColorOf(this.backgroundColor() || 'dark'));
  protected readonly text = computed(() =>
    readableTextColor(cssColorOf(this.color() || 'light'), this.background()),
  );
}

export const TagModule = [TagComponent] as const;

/**
 * A value with # or rgb( passes unchanged; another is taken as a palette name, so 'dark' becomes
 * var(--ion-color-dark).
 */
function cssColorOf(color: string): string {
  return /#|rgba?\(/.test(color) ? color : `var(--ion-color-${color.trim()})`;
}
