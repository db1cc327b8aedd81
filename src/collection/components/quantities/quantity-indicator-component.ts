import { booleanAttribute, Component, computed, input } from '@angular/core';
import type { Nil } from '#util';

const NEUTRAL = 'light';

/** The two halves of a badge with several flags. The first pair that applies holds. */
const SPLITS = [
  { flags: ['missing', 'wanted'], halves: ['warning', 'danger'] },
  { flags: ['missing', 'custom'], halves: ['tertiary', 'danger'] },
  { flags: ['collected', 'missing'], halves: [NEUTRAL, 'danger'] },
  { flags: ['collected', 'custom'], halves: [NEUTRAL, 'tertiary'] },
  { flags: ['wanted', 'custom'], halves: ['warning', 'tertiary'] },
] as const;

const TINTS = { custom: 'tertiary', wanted: 'warning', missing: 'danger' } as const;
const FLAG_WORDS = { collected: 'owned', custom: 'custom', wanted: 'wanted', missing: 'missing' };
const FLAGS = ['collected', 'custom', 'wanted', 'missing'] as const;

function washOf(color: string): string {
  return color === NEUTRAL
    ? 'var(--neutral)'
    : `color-mix(in srgb, var(--ion-color-${color}) 30%, transparent)`;
}

/** A number in a small label, whose tint tells whether the copies are owned, wanted or missing. */
@Component({
  selector: 'qv-quantity-indicator',
  template: `<span
    class="badge"
    [class.glows]="hoverEffect()"
    [style.--upper]="washes()[0]"
    [style.--lower]="washes()[1]"
    [attr.data-tint]="tints().join(' ')"
    [attr.role]="label() && 'img'"
    [attr.aria-label]="label()"
    [textContent]="text()"
  ></span>`,
  styleUrl: './quantity-indicator-component.css',
})
export class QuantityIndicatorComponent {
  readonly quantity = input<number | string | Nil>(0);
  readonly showSign = input(false, { transform: booleanAttribute });
  /** The name of a theme colour. Any flag but `collected` holds over it. */
  readonly color = input<string | Nil>();
  readonly collected = input(false, { transform: booleanAttribute });
  /** The custom look, also used for copies that are in use elsewhere. */
  readonly custom = input(false, { transform: booleanAttribute });
  readonly missing = input(false, { transform: booleanAttribute });
  readonly wanted = input(false, { transform: booleanAttribute });
  /** Lets several flags split the badge in two. */
  readonly showPartials = input(true, { transform: booleanAttribute });
  readonly hoverEffect = input(false, { transform: booleanAttribute });

  private readonly flags = computed(() => FLAGS.filter((flag) => this[flag]()));

  protected readonly text = computed(() => {
    const quantity = this.quantity() ?? 0;
    return `${this.showSign() && Number(quantity) > 0 ? '+' : ''}${quantity}`;
  });

  /** Says in words what the tint says in colour. */
  protected readonly label = computed(() => {
    const words = this.flags().map((flag) => FLAG_WORDS[flag]);
    return words.length ? [this.text(), ...words].join(', ') : null;
  });

  protected readonly tints = computed((): readonly string[] => {
    const set = this.flags();
    if (this.showPartials() && set.length > 1) {
      const split = SPLITS.find(({ flags }) => flags.every((flag) => set.includes(flag)));
      return split?.halves ?? [NEUTRAL, NEUTRAL];
    }
    const flag = set.find((one) => one !== 'collected');
    return [flag ? TINTS[flag] : this.color() || NEUTRAL];
  });

  protected readonly washes = computed(() => this.tints().map(washOf));
}
