/*
 * Turns a card and the finishes of an entry into a row of short badges. The list is computed from
 * the inputs in a fixed order, with the free texts at its ends, while one background and one text
 * colour are worked out separately and shared by the whole row.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { type CardLike, isArenaOnly } from '#cards/core';
import type { Nil } from '#util';

interface Indicator {
  text: string;
  title?: string;
  tone?: 'reserved' | 'etched' | 'foil' | 'promo' | 'digital';
}

/**
 * The neutral colour names. Their contrast depends on the theme, so the theme chooses among them.
 */
const NEUTRALS = ['white', 'light', 'dark'];

/**
 * Null leaves the inline style unset, so that the style sheet decides. White and light share one
 * raised ground.
 */
function groundOf(name: string | Nil): string | null {
  if (!name) return null;
  if (!NEUTRALS.includes(name)) return `var(--ion-color-${name})`;
  return name === 'dark' ? 'var(--q-well)' : 'var(--q-high)';
}

/**
 * A palette colour asked for by name wins. A neutral name gives way to the contrast colour of a
 * coloured ground, and the theme's text colour serves the remaining cases.
 */
function inkOf(name: string | Nil, ground: string | Nil): string | null {
  if (name && !NEUTRALS.includes(name)) return `var(--ion-color-${name})`;
  if (ground && !NEUTRALS.includes(ground)) {
    // Cuts from the first hyphen, so a ground of `danger-tint` takes
    // `--ion-color-danger-contrast`.
    return `var(--ion-color-${ground.replace(/-.*/, '')}-contrast)`;
  }
  return name || ground ? 'var(--q-text)' : null;
}

/** Small letters for what is special about a printing or an entry: language, finish, promo. */
@Component({
  selector: 'qv-card-indicators',
  template: `
    @for (badge of badges(); track $index) {
      <span
        class="card__indicator"
        [class]="badge.tone"
        [attr.title]="badge.title"
        [style.background]="ground()"
        [style.color]="ink()"
        [textContent]="badge.text"
      ></span>
    }
  `,
  styleUrl: './card-indicators-component.css',
})
export class CardIndicatorsComponent {
  readonly card = input<CardLike | Nil>();
  readonly nonfoil = input(false, { transform: booleanAttribute });
  readonly etched = input(false, { transform: booleanAttribute });
  readonly foil = input(false, { transform: booleanAttribute });
  /** Free texts before and after the others. */
  readonly custom = input<string | Nil>();
  readonly suffix = input<string | Nil>();
  /** Names of the theme's palette, for all badges. */
  readonly backgroundColor = input<string | Nil>();
  readonly color = input<string | Nil>();
  readonly showCustom = input(true, { transform: booleanAttribute });
  readonly showLang = input(true, { transform: booleanAttribute });
  readonly showReserved = input(true, { transform: booleanAttribute });
  readonly showNonFoil = input(true, { transform: booleanAttribute });
  readonly showEtched = input(true, { transform: booleanAttribute });
  readonly showFoil = input(true, { transform: booleanAttribute });
  readonly showPromo = input(true, { transform: booleanAttribute });
  readonly showAlchemy = input(false, { transform: booleanAttribute });
  readonly showSuffix = input(true, { transform: booleanAttribute });

  protected readonly ground = computed(() => groundOf(this.backgroundColor()));
  protected readonly ink = computed(() => inkOf(this.color(), this.backgroundColor()));
  protected readonly badges = computed(() => {
    const badges: Indicator[] = [];
    // Drops a badge without text even if it is shown. A card without `lang` passes the test
    // against `en`, and is stopped here.
    const add = (shown: unknown, text: string | Nil, title?: string, tone?: Indicator['tone']) => {
      if (shown && text) badges.push({ text: text.toUpperCase(), title, tone });
    };
    const card = this.card();
    add(this.showCustom(), this.custom());
    // The finishes come from inputs, yet they too need a card: with `foil` and `custom` set but no
    // card, just the custom text remains.
    if (card) {
      add(this.showLang() && card.lang !== 'en', card.lang, 'Language');
      add(this.showReserved() && card.reserved, 'RL', 'Reserved List', 'reserved');
      add(this.showNonFoil() && this.nonfoil(), 'N', 'Non-Foil');
      add(this.showEtched() && this.etched(), 'E', 'Etched', 'etched');
      add(this.showFoil() && this.foil(), 'F', 'Foil', 'foil');
      add(this.showPromo() && card.promo, 'P', 'Promo', 'promo');
      // Off unless the page sets `showAlchemy`, unlike the other marks.
      add(this.showAlchemy() && isArenaOnly(card), 'A', 'Alchemy', 'digital');
    }
    add(this.showSuffix(), this.suffix());
    return badges;
  });
}

export const CardIndicatorsModule = [CardIndicatorsComponent] as const;
