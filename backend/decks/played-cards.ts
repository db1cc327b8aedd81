import type { DeckViolation, ValidationCard } from '#decks/core/pure';
import type { Catalogue } from '../catalogue/catalogue';
import type { FullCard } from '../catalogue/full-card';

type ListedZone = 'main' | 'sb' | 'command' | 'companion';

/** A deck as it is sent to be assessed. */
export type ListedDeck = Partial<Record<ListedZone, ValidationCard[] | null>>;

/** All copies of a card in one zone, whatever their printings. */
export interface PlayedCard {
  /** The present oracle id, or the id of a printing that the catalogue lacks. */
  key: string;
  name: string;
  card?: FullCard;
  quantity: number;
  zone: 'main' | 'sb' | 'command';
}

export type PlayedCards = Record<ListedZone, PlayedCard[]>;

export function readPlayedCards(deck: ListedDeck, catalogue: Pick<Catalogue, 'byId'>): PlayedCards {
  const read = (listed: ListedZone, zone: PlayedCard['zone']) => {
    const merged = new Map<string, PlayedCard>();
    for (const { id, name, quantity } of deck[listed] ?? []) {
      if (quantity <= 0) continue;
      const card = catalogue.byId(id);
      const key = card?.all_oracle_ids?.[0] ?? card?.oracle_id ?? id;
      const copies = quantity + (merged.get(key)?.quantity ?? 0);
      merged.set(key, { key, name: card?.name ?? name ?? id, card, quantity: copies, zone });
    }
    return [...merged.values()];
  };
  return {
    main: read('main', 'main'),
    sb: read('sb', 'sb'),
    command: read('command', 'command'),
    companion: read('companion', 'command'),
  };
}

/** Every copy once: the editor repeats each commander in the main deck, but not every deck does. */
export function withCommanders({ main, command }: PlayedCards): PlayedCard[] {
  const inMain = new Set(main.map(({ key }) => key));
  return [...main, ...command.filter(({ key }) => !inMain.has(key))];
}

export function countCopies(cards: PlayedCard[]): number {
  return cards.reduce((sum, { quantity }) => sum + quantity, 0);
}

export function violationOf({ zone, name, card }: PlayedCard, message: string): DeckViolation {
  return { zone, card: name, oracle_id: card?.oracle_id, message };
}
