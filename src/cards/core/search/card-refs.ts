/*
 * Joins references, which are small records that name a card by some key, with the cards
 * themselves. The core is a synchronous merge over a population of cards. The fetching variants
 * first get that population from a stream or from the search function they are handed, then run
 * the same merge. Lookup by id can add a second pass, which fetches what the first one did not
 * find.
 */
import { defer, isObservable, map, type Observable, of, switchMap } from 'rxjs';
import { type Nil, Numbers } from '#util';
import type { SearchOptions } from '../query';
import type { Card } from '../records';
import type { RefPopulationOptions } from './ref-population-options';

export type Refs<Ref> = readonly (Ref | Nil)[] | Nil;
export type FetchCards = (options: SearchOptions) => Observable<Card[]>;

type Counted = Pick<Card, 'id' | 'oracle_id'> & { quantity?: number };

export function createRef<Extra extends object = object>(
  card: { id?: string } | Nil,
  extra?: Extra,
): Extra & { id?: string } {
  // The card's id goes last and so wins over an id in `extra`. A card without an id leaves the one
  // in `extra` alone.
  return { ...(extra as Extra), ...(card?.id ? { id: card.id } : {}) };
}

export function createRefs(cards: Counted | Refs<Counted>): Counted[] {
  // Wrapping and flattening lets one card, a list and null take the same path; null ends as an
  // empty list.
  return [cards].flat().flatMap((card) => {
    if (!card) return [];
    const { oracle_id, id, quantity } = card;
    // Only a null or undefined quantity leaves the field out. A quantity of 0 still goes through
    // the conversion.
    const count = quantity == null ? {} : { quantity: Numbers.ensureInteger(quantity, 1) };
    return { oracle_id, id, ...count };
  });
}

/** Keys that the record lacks stay out, so that the result hides nothing when laid over another. */
export function selectProperties<T extends object>(record: T, keys: readonly string[]): Partial<T> {
  // Only undefined counts as lacking, so a null value is copied and does overwrite when laid over
  // another record.
  const present = keys.filter((key) => fieldOf(record, key) !== undefined);
  return Object.fromEntries(present.map((key) => [key, fieldOf(record, key)])) as Partial<T>;
}

/** Lays its card over each reference. References without a card are left out. */
export function populateCards<Ref extends object>(
  key: keyof Card,
  refs: Refs<Ref>,
  options: RefPopulationOptions<Ref> = {},
): (Ref & Card)[] {
  const { population, targetProp, filterPopulation, filterKeys, retainRefKeys } = options;
  const cards = new Map<string, Card>();
  // A stream can't be read synchronously, so here it counts as no cards at all.
  for (const card of isObservable(population) ? [] : (population ?? [])) {
    if (card?.[key] && (!filterPopulation || filterPopulation(card))) {
      // Keys are compared as text, so a number matches its string form. If two cards share a key,
      // the later one wins.
      cards.set(String(card[key]), card);
    }
  }
  return (refs ?? []).flatMap((ref) => {
    if (!ref) return [];
    const card = cards.get(String(fieldOf(ref, targetProp ?? key))) ?? options.onInvalidRef?.(ref);
    if (!card) return [];
    const retained =
      typeof retainRefKeys === 'function'
        ? retainRefKeys(ref)
        : retainRefKeys && selectProperties(ref, retainRefKeys);
    const fields = filterKeys ? selectProperties(card, filterKeys) : card;
    // Not a spread, which the build turns into a helper that is slow for whole cards.
    return [Object.assign({}, ref, fields, retained) as Ref & Card];
  });
}

export function fetchAndPopulate<Ref extends object>(
  fetchCards: FetchCards,
  key: keyof Card,
  refs: Refs<Ref>,
  options: RefPopulationOptions<Ref>,
): Observable<(Ref & Card)[]> {
  const keyOf = (ref: Ref | Nil) => ref && fieldOf(ref, options.targetProp ?? key);
  // Repeated and empty keys are dropped here, but `refs` keeps its repeats, so two references to
  // one card cost one value in the query and are both filled.
  const values = [...new Set(refs?.map(keyOf))].filter(Boolean);
  // With no usable key there is no request, and `onInvalidRef` isn't called either.
  if (!key || !values.length) return of([]);

  // A population given as a plain list is not used here: the cards are fetched and take its place.
  // The search options may change `unique`, but the key, the limit and the selection come after
  // them and can't be overridden.
  const source = isObservable(options.population)
    ? options.population
    : fetchCards({
        ...(key === 'id' || key === 'quivane_id' ? {} : { unique: 'oracle_id' }),
        ...options.searchOptions,
        [key]: values.join(','),
        limit: values.length,
        select: [...(options.selectKeys ?? []), key],
      }).pipe(map(markQueried));
  return source.pipe(map((population) => populateCards(key, refs, { ...options, population })));
}

export function fetchAndPopulateById<Ref extends { id?: string | Nil }>(
  fetchCards: FetchCards,
  refs: Refs<Ref>,
  options: RefPopulationOptions<Ref>,
): Observable<(Ref & Card)[]> {
  /** Emits the populated references together with those that have an id but found no card. */
  const pass = (wanted: Refs<Ref>, overrides: RefPopulationOptions<Ref>, isLast: boolean) =>
    defer(() => {
      // Made anew for each subscription, so that two subscribers don't mix their missing
      // references.
      const missing: Ref[] = [];
      const onInvalidRef = (ref: Ref) => {
        if (!ref.id) return console.warn('ref did not have id and cannot be populated:', ref);
        const standIn = options.onInvalidRef?.(ref);
        missing.push(ref);
        // A stand-in would be there twice if the next pass found the card.
        return isLast ? standIn : undefined;
      };
      // `splice(0)` hands over the missing references and empties the list, so a population stream
      // that emits again starts from none.
      return fetchAndPopulate(fetchCards, 'id', wanted, {
        ...options,
        ...overrides,
        onInvalidRef,
      }).pipe(map((cards) => ({ cards, missing: missing.splice(0) })));
    });

  return pass(refs, {}, !options.loadMissing).pipe(
    switchMap((first) => {
      if (!options.loadMissing || !first.missing.length) return of(first.cards);
      // The null population makes this pass fetch, even where the first one read a given stream.
      return pass(first.missing, { population: null }, true).pipe(
        map(({ cards, missing }) => {
          const ids = JSON.stringify(missing.map((ref) => ref.id));
          if (missing.length) console.warn('Could not populate ref(s) with id(s):', ids, options);
          // Cards from the second pass go to the end, so the result need not follow the order of
          // `refs`.
          return [...first.cards, ...cards];
        }),
      );
    }),
  );
}

function markQueried(cards: Card[]): Card[] {
  // One time for the whole reply. Cards from a given population pass without this stamp.
  const queried = new Date();
  return cards.map((card) => ({ ...card, queried }));
}

function fieldOf(record: object, key: string): unknown {
  return (record as Record<string, unknown>)[key];
}
