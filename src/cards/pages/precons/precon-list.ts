/*
 * Turns the loaded decks into the flat rows of a list, in three steps that callers run in order:
 * filter by a term, group by a mode, flatten into rows. Grouping is asynchronous because it gives
 * way to the page between batches of groups. The product mode has no grouping of its own: it
 * groups by day and then splits each day by the descriptions of its decks.
 */
import type { Deck } from '#decks/core/pure';
import { Dates, Sort, Strings } from '#util';
import { type DeckGroup, isColorTag, PreconDeckGrouping } from './precon-deck-grouping';

const GROUPS_PER_TURN = 50;
const NO_PRODUCT = 'Preconstructed Product';

/** `key` holds the group's position, since ids of groups repeat and so do decks. */
export type PreconListRow = { key: string } & (
  | { type: 'blank' }
  | { type: 'group'; data: DeckGroup }
  | { type: 'deck'; data: Deck; even: boolean }
);

/** The decks whose name, product and tags hold every word of the term, ordered by name. */
export function filterPrecons(decks: readonly Deck[], term: string): Deck[] {
  // A blank term gives an empty string instead of a pattern, and then every deck passes.
  const pattern = term.trim() && Strings.generateFuzzyRegex(term);
  const textOf = ({ name, description, tags }: Deck) =>
    [name, description, tags?.join(' ')].join('');
  const found = pattern ? decks.filter((deck) => pattern.test(textOf(deck))) : decks;
  return Sort.asc(found, (deck) => deck.name);
}

export async function groupPrecons(decks: readonly Deck[], mode: string): Promise<DeckGroup[]> {
  // Equal dates are merged before they are converted, so each distinct one is converted once.
  // Dates that yield no text are dropped here, and their decks end up in the catch-all group.
  const created = new Set(decks.map((deck) => deck.created));
  const days = new Set([...created].map((date) => Dates.getDateString(date)).filter(Boolean));
  // The settings for all modes are built, but only those of the chosen mode are used; an unknown
  // mode groups by product tag. The sorted tags can include undefined, which sorting puts last: it
  // forms the "Other" group of decks without such a tag and leaves the catch-all empty.
  const configs = PreconDeckGrouping.getGroupsBy(
    mode === 'product' ? 'date' : mode,
    {},
    {
      colors: { getTribeFn: (deck) => deck.tags?.find(isColorTag) },
      date: {
        dates: [...days]
          .sort()
          .reverse()
          .map((day) => new Date(day)),
      },
      format: { getFormatFn: productKeyOf, formats: [...new Set(decks.map(productKeyOf))].sort() },
    },
  );
  const options = { yeildEvery: GROUPS_PER_TURN };
  const groups = await PreconDeckGrouping.groupDecksAsync(decks, configs, options);
  return mode === 'product' ? groups.flatMap(splitByProduct) : groups;
}

/**
 * Groups without decks give no rows but still count in the position. The group at position 2 with
 * a deck "a" gets the keys "2" for the blank row, "2/" for the title and "2/a" for the deck.
 */
export function toPreconRows(groups: readonly DeckGroup[]): PreconListRow[] {
  return groups.flatMap((group, position): PreconListRow[] => {
    if (!group.decks.length) return [];
    const [product, another] = productsOf(group);
    // Without a description of its own, a group shows its product, but only if its decks name
    // exactly one.
    const description = group.description ?? (another ? undefined : product);
    return [
      ...(position ? [{ key: `${position}`, type: 'blank' as const }] : []),
      { key: `${position}/`, type: 'group', data: { ...group, description } },
      ...group.decks.map((data, index) => ({
        key: `${position}/${data.id}`,
        type: 'deck' as const,
        data,
        even: index % 2 === 0,
      })),
    ];
  });
}

/** The tag that names the deck's product. */
function productKeyOf({ tags }: Deck): string | undefined {
  // The first tag that passes wins: from "precon", "main-set", "azorius" and "Starter" it is
  // "Starter".
  return tags?.find(
    (tag) => tag.length >= 5 && tag !== 'precon' && !tag.startsWith('main') && !isColorTag(tag),
  );
}

/**
 * The distinct descriptions in order; empty or missing ones are left out.
 */
function productsOf({ decks }: DeckGroup): string[] {
  return [...new Set(decks.flatMap((deck) => deck.description || []))].sort();
}

/** Decks that name no product join the day's only one, or follow its several. */
function splitByProduct(day: DeckGroup): DeckGroup[] {
  const products = productsOf(day);
  const groupOf = (product: string | undefined, decks: Deck[]) => {
    const { length } = decks;
    const title = product ?? NO_PRODUCT;
    // The pieces of a day share its id, so it can't serve as a key. An empty piece gives no group
    // at all.
    return length
      ? [{ id: day.id, title, description: day.title, decks, length, quantity: length }]
      : [];
  };
  // With no product at all, `products[0]` is undefined and the title falls back to `NO_PRODUCT`.
  if (products.length <= 1) return groupOf(products[0], day.decks);
  // The final undefined collects the decks with a missing or empty description. Each deck matches
  // exactly one entry, so none is lost or shown twice.
  return [...products, undefined].flatMap((product) =>
    groupOf(
      product,
      day.decks.filter((deck) => (deck.description || undefined) === product),
    ),
  );
}
