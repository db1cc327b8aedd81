/*
 * Sorts a fixed list of events once, flattens it to one entry per deck and groups the entries by
 * archetype and by format. Every answer is then counted on request from these groups, with
 * `cardShares` doing the count of cards. The newest-first order set in the constructor carries
 * over to entries, decks and groups, and other methods rely on it. Card records are fetched
 * through `byId`, which remembers them for the life of the object.
 */
import type { Deck } from '#decks/core/pure';
import {
  formatKey,
  type MetagameArchetype,
  type MetagameCard,
  type TopCardsZone,
  type TournamentResult,
} from '#metagame/core/pure';
import type { Catalogue } from '../catalogue/catalogue';
import type { FullCard } from '../catalogue/full-card';
import type { Stored } from '../documents/owned-documents';
import { foldLoosely } from '../search/fold';
import { archetypeStats } from './archetype-stats';
import { cardShares } from './card-shares';
import type { Finish, PlayedEvent } from './played-event';
import { populateDeck } from './populate-deck';

export interface ArchetypeQuery {
  populate?: boolean;
  /**
   * Without a value, `archetypes` puts 0 and lists no decks, while `archetype` passes undefined to
   * `slice` and so gives all of them.
   */
  deckLimit?: number;
}

export interface ResultQuery {
  format?: string[];
  /**
   * Compared exactly, unlike formats and names.
   */
  size?: string[];
  /** A part of the event's name. */
  name?: string;
}

/**
 * Keeping the event beside the finish lets any group of entries tell its format and whether it is
 * made up.
 */
type Entry = Finish & { event: PlayedEvent };

/** Archetypes, top cards and results, counted from a fixed list of events. */
export class Metagame {
  /** Newest first, like all lists of events and decks here. */
  readonly events: readonly PlayedEvent[];
  readonly decks: readonly Stored<Deck>[];
  readonly formats: readonly string[];

  private readonly entries: readonly Entry[];
  private readonly decksById: ReadonlyMap<string, Stored<Deck>>;
  private readonly byArchetype: ReadonlyMap<string, Entry[]>;
  private readonly byFormat: ReadonlyMap<string, Entry[]>;
  /**
   * Also holds undefined for ids that the catalogue does not know.
   */
  private readonly cards = new Map<string, FullCard | undefined>();

  constructor(
    events: readonly PlayedEvent[],
    private readonly catalogue: Pick<Catalogue, 'byId'>,
  ) {
    // `toSorted` leaves the caller's array as it was. Dates are compared as text, so they must be
    // written in a form that sorts by time.
    this.events = events.toSorted((a, b) => b.date.localeCompare(a.date));
    this.entries = this.events.flatMap((event) => event.finishes.map((one) => ({ ...one, event })));
    this.decks = this.entries.map(({ deck }) => deck);
    this.decksById = new Map(this.decks.map((deck) => [deck.id, deck]));
    this.byArchetype = Map.groupBy(this.entries, ({ archetype }) => archetype.id);
    // Relies on `event.format` being a key already; `entriesOf` folds only the format that is
    // asked for.
    this.byFormat = Map.groupBy(this.entries, ({ event }) => event.format);
    this.formats = [...this.byFormat.keys()].sort();
  }

  deck(id: string): Stored<Deck> | undefined {
    return this.decksById.get(id);
  }

  /** The most played first. They come without events, and without decks unless asked. */
  archetypes(format: string, { populate, deckLimit = 0 }: ArchetypeQuery): MetagameArchetype[] {
    const ids = new Set(this.entriesOf(format).map(({ archetype }) => archetype.id));
    return [...ids]
      .flatMap((id) => this.describe(id, { populate, deckLimit }) ?? [])
      .sort((a, b) => b.percentage - a.percentage);
  }

  archetype(id: string, query: ArchetypeQuery): MetagameArchetype | undefined {
    const archetype = this.describe(id, query);
    // Entries of one event share the same event object, so the set reduces several decks of an
    // event to one result.
    const events = new Set(this.byArchetype.get(id)?.map(({ event }) => event));
    const results = [...events].map((event) => this.resultOf(event));
    // An unknown id gives undefined here. Otherwise the events are added beside the statistics
    // that `describe` has put into `details`.
    return archetype && { ...archetype, details: { ...archetype.details, events: results } };
  }

  topCards(format: string): Record<'main' | 'sb', TopCardsZone> {
    const tableOf = (zone: 'main' | 'sb') => {
      const top = this.cardsOf(this.entriesOf(format), [zone]);
      // Judged by the rounded mean: 3.5 and 11 / 3 count as four copies, 3.4 does not.
      return { top, quads: top.filter(({ quantity }) => Math.round(quantity) === 4) };
    };
    return { main: tableOf('main'), sb: tableOf('sb') };
  }

  findEvents({ format = [], size = [], name = '' }: ResultQuery): PlayedEvent[] {
    const formats = format.map(formatKey).filter(Boolean);
    // No usable format means no restriction, just as `all` does, even if `all` stands among
    // others.
    const isAnyFormat = !formats.length || formats.includes('all');
    return this.events.filter(
      (event) =>
        (isAnyFormat || formats.includes(event.format)) &&
        (!size.length || size.includes(event.size ?? '')) &&
        foldLoosely(event.name).includes(foldLoosely(name.trim())),
    );
  }

  /**
   * The archetype is dropped and the deck reduced to its id, name and colours, which keeps card
   * lists out of the results. What else the event holds, such as its sample mark, passes through.
   */
  resultOf({ format, finishes, ...event }: PlayedEvent): TournamentResult {
    const finishers = finishes.map(({ archetype: _archetype, deck, ...finisher }) => {
      const featured = this.byId(deck.featuredCard?.id ?? '');
      return {
        ...finisher,
        deckId: deck.id,
        deckName: deck.name,
        deckColors: deck.details?.colors,
        featuredCard: featured && { id: String(featured.quivane_id ?? featured.id) },
      };
    });
    return { ...event, formats: [format], finishers };
  }

  /** Each card is parsed once, since the same few hundred stand in all the decks. */
  private readonly byId = (id: string): FullCard | undefined => {
    // Tests for the key and not for the value, so an unknown card is looked up just once. The
    // arrow function keeps `this` when `byId` is handed to `populateDeck`.
    if (!this.cards.has(id)) this.cards.set(id, this.catalogue.byId(id));
    return this.cards.get(id);
  };

  private entriesOf(format: string): readonly Entry[] {
    const key = formatKey(format);
    return key === 'all' ? this.entries : (this.byFormat.get(key) ?? []);
  }

  private describe(id: string, query: ArchetypeQuery): MetagameArchetype | undefined {
    const entries = this.byArchetype.get(id) ?? [];
    if (!entries[0]) return undefined;
    // The first entry is the newest, so the example is the latest deck. Its event also gives the
    // format, and the percentage is taken of all decks in that format, which holds only while an
    // archetype id belongs to a single format.
    const { archetype, deck: example, event } = entries[0];
    const decks = entries.map(({ deck }) => deck);
    // Divides by all decks of the archetype, including those without the card: 11 copies in 4
    // decks count as 2.75, although the mean among three decks that play it is 11 / 3. Cards
    // missing from the catalogue are skipped.
    const average = cardShares(decks, ['main']).flatMap((share) => {
      const card = this.byId(share.id);
      return card ? { card, copies: share.copies / decks.length } : [];
    });
    return {
      ...archetype,
      format: event.format,
      colors: example.details?.colors,
      percentage: (100 * decks.length) / this.entriesOf(event.format).length,
      instances: decks.length,
      featuredCard: this.byId(example.featuredCard?.id ?? ''),
      example: query.populate ? populateDeck(example, { byId: this.byId }) : example,
      decks: decks.slice(0, query.deckLimit),
      cards: this.cardsOf(entries, ['main', 'sb']),
      details: { stats: archetypeStats(average) },
      ...sampleMark(entries),
    };
  }

  private cardsOf(entries: readonly Entry[], zones: readonly ('main' | 'sb')[]): MetagameCard[] {
    const decks = entries.map(({ deck }) => deck);
    const mark = sampleMark(entries);
    return cardShares(decks, zones).map(({ id, oracle_id, quantity, percent }) => {
      const card = this.byId(id);
      // Cards whose cost stands only on their faces show that of the first face. An unknown card
      // keeps its row and figures, but has no name or cost.
      const mana_cost = card?.mana_cost ?? card?.card_faces[0]?.mana_cost;
      return { oracle_id, name: card?.name, mana_cost, quantity, percent, ...mark };
    });
  }
}

/** A figure is made up as soon as one of the events behind it is. */
function sampleMark(entries: readonly Entry[]): { sample?: true } {
  // The key is left out when no event is marked, so the result can be spread without adding
  // `sample: false`.
  return entries.some(({ event }) => event.sample) ? { sample: true } : {};
}
