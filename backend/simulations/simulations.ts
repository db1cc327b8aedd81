import { randomInt, randomUUID } from 'node:crypto';
import type { VectorClock } from '#util';
import type { Database } from '../database';

const FIRST_CODE = 1000;
const LAST_CODE = 9999;

/** What a player writes of their own seat. The application owns the form of these records. */
export interface Seat {
  deck: object | null;
  state: object | null;
  turn: object | null;
  /** The changes that the seat has taken in, counted for each of the player's devices. */
  clock: VectorClock;
}

export interface Participant extends Seat {
  id: string;
  controllers: string[];
}

export interface Simulation {
  id: string;
  code: string;
  source: 'user';
  sourceId: string;
  metadata: object;
  participants: Participant[];
  created: string;
  updated: string;
}

interface SimulationRow {
  id: string;
  code: string;
  host_id: string;
  metadata: string;
  created: string;
  updated: string;
}

type SeatRow = Record<keyof Seat | 'user_id', string>;

const SEAT_FIELDS = ['deck', 'state', 'turn', 'clock'] as const;
const SEATS = 'SELECT * FROM simulation_participants WHERE simulation_id = ?';

/** The hosted tables. Participants sit in the order in which they came. */
export class Simulations {
  constructor(private readonly database: Database) {
    database.exec(`CREATE TABLE IF NOT EXISTS simulations (
      id TEXT PRIMARY KEY,
      code TEXT NOT NULL UNIQUE,
      host_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      metadata TEXT NOT NULL,
      created TEXT NOT NULL,
      updated TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS simulation_participants (
      seat INTEGER PRIMARY KEY,
      simulation_id TEXT NOT NULL REFERENCES simulations ON DELETE CASCADE,
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      turn TEXT NOT NULL,
      state TEXT NOT NULL,
      deck TEXT NOT NULL,
      clock TEXT NOT NULL DEFAULT '{}',
      UNIQUE (simulation_id, user_id)
    );
    CREATE INDEX IF NOT EXISTS simulation_participants_by_user ON simulation_participants (user_id)`);
    this.addClockColumn();
  }

  get(id: string): Simulation | undefined {
    return this.read('SELECT * FROM simulations WHERE id = ?', id)[0];
  }

  byCode(code: string): Simulation | undefined {
    return this.read('SELECT * FROM simulations WHERE code = ?', code)[0];
  }

  /** The tables at which the user sits, last played first. */
  ofUser(userId: string): Simulation[] {
    return this.read(
      `SELECT * FROM simulations
       WHERE id IN (SELECT simulation_id FROM simulation_participants WHERE user_id = ?)
       ORDER BY updated DESC`,
      userId,
    );
  }

  /** Nothing when there is no such table. */
  hostOf(id: string): string | undefined {
    return this.database.get<SimulationRow>('SELECT host_id FROM simulations WHERE id = ?', id)
      ?.host_id;
  }

  participantIds(id: string): string[] {
    const sql = 'SELECT user_id FROM simulation_participants WHERE simulation_id = ? ORDER BY seat';
    return this.database.all<SeatRow>(sql, id).map((row) => row.user_id);
  }

  participant(id: string, userId: string): Participant | undefined {
    const row = this.database.get<SeatRow>(`${SEATS} AND user_id = ?`, id, userId);
    return row && toParticipant(row);
  }

  create(id: string, hostId: string, metadata: object, seat: Partial<Seat>): void {
    const now = new Date().toISOString();
    this.database.transaction(() => {
      const values = [id, this.unusedCode(), hostId, JSON.stringify(metadata), now, now];
      this.database.run('INSERT INTO simulations VALUES (?, ?, ?, ?, ?, ?)', ...values);
      this.join(id, hostId, seat);
    });
  }

  /**
   * A newcomer takes the turn count of the player with the fewest turns, and waits for the next.
   * The clock starts with an entry that no device knows. One that still holds the player's former
   * seat at this table would otherwise take it for newer.
   */
  join(id: string, userId: string, { deck, state, turn }: Partial<Seat>): void {
    const clock = { [randomUUID()]: 1 };
    const texts = [state ?? null, deck ?? null, clock].map((one) => JSON.stringify(one));
    const sql = `INSERT INTO simulation_participants
      (simulation_id, user_id, turn, state, deck, clock) VALUES (?, ?, ?, ?, ?, ?)`;
    this.write(id, sql, id, userId, turn ? JSON.stringify(turn) : this.fewestTurns(id), ...texts);
  }

  leave(id: string, userId: string): void {
    this.write(
      id,
      'DELETE FROM simulation_participants WHERE simulation_id = ? AND user_id = ?',
      id,
      userId,
    );
  }

  /** Replaces the given fields of a seat, and returns those that changed. */
  set(id: string, userId: string, fields: Partial<Seat>): object {
    const row = this.database.get<SeatRow>(`${SEATS} AND user_id = ?`, id, userId);
    if (!row) return {};
    const changed: Record<string, unknown> = {};
    for (const field of SEAT_FIELDS) {
      const text = fields[field] === undefined ? row[field] : JSON.stringify(fields[field]);
      if (text !== row[field]) changed[field] = fields[field];
      row[field] = text;
    }
    if (!Object.keys(changed).length) return changed;
    const sql = `UPDATE simulation_participants SET deck = ?, state = ?, turn = ?, clock = ?
      WHERE simulation_id = ? AND user_id = ?`;
    this.write(id, sql, ...SEAT_FIELDS.map((field) => row[field]), id, userId);
    return changed;
  }

  delete(id: string): void {
    this.database.run('DELETE FROM simulations WHERE id = ?', id);
  }

  /** The turn record, as text, of the player who has had the fewest turns. */
  private fewestTurns(id: string): string {
    const sql = `SELECT turn FROM simulation_participants WHERE simulation_id = ?
      ORDER BY coalesce(turn ->> '$.num', 0), seat LIMIT 1`;
    return this.database.get<SeatRow>(sql, id)?.turn ?? '{"num":0}';
  }

  /** Files of earlier versions lack the column. */
  private addClockColumn(): void {
    const columns =
      "SELECT 1 FROM pragma_table_info('simulation_participants') WHERE name = 'clock'";
    if (this.database.get(columns)) return;
    this.database.exec(
      "ALTER TABLE simulation_participants ADD COLUMN clock TEXT NOT NULL DEFAULT '{}'",
    );
  }

  private write(id: string, sql: string, ...values: string[]): void {
    this.database.transaction(() => {
      this.database.run(sql, ...values);
      this.database.run(
        'UPDATE simulations SET updated = ? WHERE id = ?',
        new Date().toISOString(),
        id,
      );
    });
  }

  private unusedCode(): string {
    const rows = this.database.all<SimulationRow>('SELECT code FROM simulations');
    const used = new Set(rows.map(({ code }) => code));
    if (used.size > LAST_CODE - FIRST_CODE) throw new Error('Every invite code is in use.');
    for (;;) {
      const code = String(randomInt(FIRST_CODE, LAST_CODE + 1));
      if (!used.has(code)) return code;
    }
  }

  private read(sql: string, value: string): Simulation[] {
    return this.database.all<SimulationRow>(sql, value).map((row) => ({
      id: row.id,
      code: row.code,
      source: 'user',
      sourceId: row.host_id,
      metadata: JSON.parse(row.metadata) as object,
      participants: this.database.all<SeatRow>(`${SEATS} ORDER BY seat`, row.id).map(toParticipant),
      created: row.created,
      updated: row.updated,
    }));
  }
}

function toParticipant({ user_id, deck, state, turn, clock }: SeatRow): Participant {
  const parse = (text: string) => JSON.parse(text) as object | null;
  return {
    id: user_id,
    controllers: [user_id],
    deck: parse(deck),
    state: parse(state),
    turn: parse(turn),
    clock: JSON.parse(clock) as VectorClock,
  };
}
