import type { Database } from '../database';

/** How well a few cards work together, from -5 to 5: one user's rating, or the mean of all. */
export interface Synergy {
  oracle_ids: string[];
  score: number;
  updated: string;
}

/** Each user's rating of each set of cards. */
export class Ratings {
  /** @param samples ratings of no account, with sorted ids, which count towards the means */
  constructor(
    private readonly database: Database,
    private readonly samples: readonly Synergy[] = [],
  ) {
    database.exec(`CREATE TABLE IF NOT EXISTS synergy_ratings (
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      cards TEXT NOT NULL,
      score INTEGER NOT NULL,
      updated TEXT NOT NULL,
      PRIMARY KEY (user_id, cards)
    )`);
  }

  /** The order of the cards does not matter. A score of 0 withdraws the rating. */
  save(userId: string, oracleIds: string[], score: number): Synergy {
    const cards = JSON.stringify(oracleIds.toSorted());
    const updated = new Date().toISOString();
    if (score === 0) {
      this.database.run(
        'DELETE FROM synergy_ratings WHERE user_id = ? AND cards = ?',
        userId,
        cards,
      );
    } else {
      this.database.run(
        'INSERT OR REPLACE INTO synergy_ratings VALUES (?, ?, ?, ?)',
        userId,
        cards,
        score,
        updated,
      );
    }
    return { oracle_ids: oracleIds, score, updated };
  }

  /** The ratings of one user, or the means over everyone. */
  synergies(userId?: string): Synergy[] {
    return this.database
      .all<{ cards: string; score: number; updated: string }>(
        `SELECT cards, round(avg(score), 2) AS score, max(updated) AS updated FROM (
           SELECT cards, score, updated FROM synergy_ratings WHERE user_id = coalesce(?, user_id)
           UNION ALL
           SELECT value ->> 'oracle_ids', value ->> 'score', value ->> 'updated' FROM json_each(?)
         ) GROUP BY cards`,
        userId ?? null,
        JSON.stringify(userId ? [] : this.samples),
      )
      .map(({ cards, score, updated }) => ({
        oracle_ids: JSON.parse(cards) as string[],
        score,
        updated,
      }));
  }
}
