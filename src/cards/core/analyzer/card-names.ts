import type { Nil } from '#util';
import type { CardLike } from '../records';

export interface CardNameOptions {
  /**
   * Which name to show where a printing has a flavour name: "default" prefers it, "expanded" adds
   * the real name to it, "disambiguate" adds it to the real name; "flavor" and "name" give one only.
   */
  mode?: 'default' | 'disambiguate' | 'expanded' | 'flavor' | 'name';
  /** `false` keeps the names of all faces. */
  shorten?: boolean;
  /** `false` keeps the "A-" of a rebalanced digital card. */
  alchemy?: boolean;
  /** The name of a card that has none; `false` gives null. */
  default?: string | false;
}

const UNKNOWN_NAME = 'Unknown Card';

/** The name to show. Never fails. */
export function getName(
  card: CardLike | string | Nil,
  options?: CardNameOptions & { default?: string },
): string;
export function getName(card: CardLike | string | Nil, options?: CardNameOptions): string | null;
export function getName(card: CardLike | string | Nil, options?: CardNameOptions): string | null {
  let name = fullNameOf(card, options);
  if (!name) return options?.default === false ? null : (options?.default ?? UNKNOWN_NAME);
  const slash = name.indexOf('/');
  if (options?.shorten !== false && slash >= 0 && name[slash + 1] === '/') {
    name = name.slice(0, slash);
  }
  return options?.alchemy !== false && name.startsWith('A-') ? name.slice(2) : name;
}

export function getNameFormatted(card: CardLike | Nil, options?: CardNameOptions): string | null {
  const primary = getNamePrimary(card, options);
  const other = getNameDisambiguation(card, options);
  return other ? `${primary} [${other}]` : primary;
}

export function getNamePrimary(card: CardLike | Nil, options?: CardNameOptions): string | null {
  switch (options?.mode) {
    case 'disambiguate':
      return card?.name || card?.flavor_name || null;
    case 'flavor':
      return card?.flavor_name ?? null;
    case 'name':
      return card?.name ?? null;
    default:
      return card?.flavor_name || card?.name || null;
  }
}

export function getNameDisambiguation(
  card: CardLike | Nil,
  options?: CardNameOptions,
): string | null {
  if (!card?.name || !card.flavor_name) return null;
  if (options?.mode === 'disambiguate') return card.flavor_name;
  return options?.mode === 'expanded' ? card.name : null;
}

function fullNameOf(card: CardLike | string | Nil, options?: CardNameOptions): string | null {
  if (typeof card === 'string') return isFilled(card) ? card : null;
  const name = isFilled(card?.name ?? card?.flavor_name) && getNameFormatted(card, options);
  return isFilled(name) ? name : null;
}

function isFilled(text: unknown): text is string {
  return typeof text === 'string' && text.trim() !== '';
}
