import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';

interface Scope {
  begin: string;
  commit: string;
  rollBack: string;
}

/**
 * A commit that fails, as on a full disk, leaves the transaction open. Only ROLLBACK ends it; as a
 * savepoint it would stay, and take in all later writes until the process ends and they are lost.
 */
const OUTERMOST: Scope = { begin: 'BEGIN', commit: 'COMMIT', rollBack: 'ROLLBACK' };
const NESTED: Scope = {
  begin: 'SAVEPOINT work',
  commit: 'RELEASE work',
  rollBack: 'ROLLBACK TO work; RELEASE work',
};

/** The one SQLite file. Each store creates its own tables; values always travel as parameters. */
export class Database {
  private readonly connection: DatabaseSync;
  private readonly statements = new Map<string, StatementSync>();

  constructor(file: string) {
    this.connection = new DatabaseSync(file, { timeout: 5000, enableForeignKeyConstraints: true });
    // A write that has been answered is on the disk, whatever happens to the process afterwards.
    this.exec(
      'PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA journal_size_limit = 0',
    );
  }

  exec(sql: string): void {
    this.connection.exec(sql);
  }

  /** Returns the number of rows that were changed. */
  run(sql: string, ...values: SQLInputValue[]): number {
    return Number(this.prepare(sql).run(...values).changes);
  }

  get<Row>(sql: string, ...values: SQLInputValue[]): Row | undefined {
    return this.prepare(sql).get(...values) as Row | undefined;
  }

  all<Row>(sql: string, ...values: SQLInputValue[]): Row[] {
    return this.prepare(sql).all(...values) as Row[];
  }

  /** Keeps all writes of the work, or none if it throws. Transactions may be nested. */
  transaction<Result>(work: () => Result): Result {
    const scope = this.begin();
    try {
      const result = work();
      this.exec(scope.commit);
      return result;
    } catch (error) {
      this.rollBack(scope);
      throw error;
    }
  }

  /**
   * An async transaction, for start-up only: any other write made meanwhile would become part of
   * it.
   */
  async longTransaction<Result>(work: () => Promise<Result>): Promise<Result> {
    const scope = this.begin();
    try {
      const result = await work();
      this.exec(scope.commit);
      return result;
    } catch (error) {
      this.rollBack(scope);
      throw error;
    }
  }

  close(): void {
    this.connection.close();
  }

  private begin(): Scope {
    const scope = this.connection.isTransaction ? NESTED : OUTERMOST;
    this.exec(scope.begin);
    return scope;
  }

  // After some failures, such as a full disk, SQLite has already ended the transaction itself.
  private rollBack(scope: Scope): void {
    if (this.connection.isTransaction) this.exec(scope.rollBack);
  }

  private prepare(sql: string): StatementSync {
    let statement = this.statements.get(sql);
    if (!statement) this.statements.set(sql, (statement = this.connection.prepare(sql)));
    return statement;
  }
}
