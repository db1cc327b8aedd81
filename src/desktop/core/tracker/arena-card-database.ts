import { Numbers } from '#util';
import type { ArenaCardEntry } from './records';

export interface ArenaCard {
  grpid: number;
  name: string;
  /** In upper case. */
  set: string;
  collector_number: string;
}

/** The desktop shell's answer to "get-arena-db". Both tables go by Arena's ids. */
export interface ArenaTables {
  cards?: Record<number, ArenaCard>;
  abilities?: Record<number, { text: string }>;
}

/** Arena's own cards and abilities. */
export class ArenaCardDatabase {
  constructor(private readonly tables: ArenaTables = {}) {}

  /** Like `getCard`, but an unknown id is not logged. */
  findCard(id: unknown): ArenaCard | undefined {
    return this.tables.cards?.[Numbers.ensureInteger(id, -1)];
  }

  getCard(id: unknown): ArenaCard | undefined {
    const card = this.findCard(id);
    if (!card) console.error(`Card not found for id ${id}`);
    return card;
  }

  getAbility(id: unknown): { text: string } | undefined {
    const ability = this.tables.abilities?.[Numbers.ensureInteger(id, -1)];
    if (!ability) console.error(`Ability not found for id ${id}`);
    return ability;
  }

  /** Distinct cards; fewer than `count` if the database has no more. */
  getRandomCards(count = 15): (ArenaCard & ArenaCardEntry)[] {
    const rest = Object.values(this.tables.cards ?? {});
    const draw = () => rest.splice(Numbers.getRandomIntInclusive(0, rest.length - 1), 1);
    return Array.from({ length: Math.min(count, rest.length) }, draw)
      .flat()
      .map((card) => ({
        ...card,
        arena_id: card.grpid,
        quantity: Numbers.getRandomIntInclusive(1, 4),
      }));
  }
}
