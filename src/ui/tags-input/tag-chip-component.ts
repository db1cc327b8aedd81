/*
 * Draws a tag as a button, or as plain text when it can't be cleared, and works out its background
 * and text colour from one colour setting. A tap only emits the tag; the owner of the list has to
 * drop it.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { DomEvents } from '#util';
import { TagColorDeck } from './tag-color-deck';
import { TAGS_INPUT_COLORS } from './tags-input-colors';

/** One tag; a tap removes it unless `allowClear` is off. */
@Component({
  selector: 'qv-tag-chip',
  template: `
    @if (allowClear()) {
      <button
        type="button"
        class="chip"
        [attr.aria-label]="'Remove tag ' + tag()"
        (click)="clear($event)"
      >
        <span class="q-cut">{{ tag() }}</span><b>&times;</b>
      </button>
    } @else {
      <span class="chip"
        ><span class="q-cut">{{ tag() }}</span></span
      >
    }
  `,
  styleUrl: './tag-chip-component.css',
  host: {
    '[class.md]': 'mode() === "md"',
    '[style.background]': 'colors()?.background',
    '[style.color]': 'colors()?.text',
  },
})
export class TagChipComponent {
  readonly tag = input('');
  readonly allowClear = input(true, { transform: booleanAttribute });
  readonly mode = input<'ios' | 'md'>();
  /** A name of `TAGS_INPUT_COLORS`, "random" or any CSS colour. */
  readonly color = input<string | null>();

  readonly tagCleared = output<string>();

  private readonly deck = inject(TagColorDeck);

  protected readonly colors = computed(() => {
    // A computed keeps its result, so a random chip draws one colour and holds it until `color`
    // changes.
    const name = this.color() === 'random' ? this.deck.draw() : this.color();
    if (!name) return null;
    const value = TAGS_INPUT_COLORS.get(name);
    // Null marks a theme colour; undefined means the name is not in the map and is used below as a
    // CSS colour itself.
    if (value === null) {
      return { background: `var(--ion-color-${name})`, text: `var(--ion-color-${name}-contrast)` };
    }
    // For the text, a lightness of 70 gives -20000, clamped to 0 for black; 30 gives 20000,
    // clamped to 100 for white.
    const background = value ?? name;
    // Black on a light colour, white on a dark one.
    return { background, text: `lch(from ${background} clamp(0, (50 - l) * 1000, 100) 0 0)` };
  });

  protected clear(event: Event): void {
    DomEvents.stopPropagation(event);
    this.tagCleared.emit(this.tag());
  }
}
