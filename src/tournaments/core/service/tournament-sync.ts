import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom } from 'rxjs';
import { AuthService, LastSync, readAllPages, SyncSession, UnsentItems } from '#core';
import { transaction } from '#platform';
import { equal, TaskQueue } from '#util';
import { withoutMarks, withViewersTimers } from '../rules';
import type { Tournament } from '../tournament';
import { CopyConflicts } from './copy-conflicts';
import { isDirty } from './local-marks';
import { TournamentCopies } from './tournament-copies';
import { TournamentsClient } from './tournaments-client';
import { TournamentsQuery } from './tournaments-query';
import { TournamentsStore } from './tournaments-store';

/**
 * Moves tournaments between the store and the back end. The host's unsent copy is sent, and every
 * other copy gives way to the back end's.
 *
 * - The back end joins what it is sent with its own copy, and the answer with both comes back here.
 * - What a back end lacks since an older backup was restored is sent again.
 * - Syncs, pushes and fetches take turns, so an older one cannot overtake a newer.
 * - An answer touches no own copy that changed while it was under way.
 * - An answer that comes after a sign-out is dropped.
 */
@Service()
export class TournamentSync {
  private readonly auth = inject(AuthService);
  private readonly client = inject(TournamentsClient);
  private readonly copies = inject(TournamentCopies);
  private readonly conflicts = inject(CopyConflicts);
  private readonly store = inject(TournamentsStore);
  private readonly query = inject(TournamentsQuery);
  private readonly turns = new TaskQueue();
  /** The tournaments that the back end may have as deleted, whether or not it has answered. */
  private readonly sentDeletions = new Set<string>();

  readonly lastSync = new LastSync();

  constructor() {
    // What fails to be sent stays marked, and is counted as unsent.
    inject(UnsentItems).sendWith(this.store.name, () => this.sync().catch(() => undefined));
    this.auth.authenticated$.pipe(takeUntilDestroyed()).subscribe(() => {
      const ids = this.query.getValue().ids.filter((id) => this.copies.isVisitorsCopy(id));
      void Promise.allSettled(ids.map((id) => this.refresh(id)));
    });
  }

  wasDeletionSent(id: string): boolean {
    return this.sentDeletions.has(id);
  }

  /** Takes the user's list, then pushes all that is unsent. A failed push fails it at the end. */
  sync(): Promise<void> {
    const end = this.lastSync.begin();
    return this.inTurn(async (session) => {
      await this.pull(session).catch((error) => {
        end('failed');
        throw error;
      });
      end('done');
      const failures: unknown[] = [];
      for (const id of this.query.getValue().ids) {
        await this.send(id, session).catch((error) => failures.push(error));
      }
      if (failures.length) throw failures[0];
    });
  }

  /** Sends the copy that is stored when its turn comes, if that is the user's own and unsent. */
  push(id: string): Promise<void> {
    return this.inTurn((session) => this.send(id, session));
  }

  /** Fetches a tournament, or pushes it if it is unsent. False when the back end has none. */
  refresh(id: string): Promise<boolean> {
    return this.inTurn(async (session) => {
      if (this.copies.isUnsent(id)) return this.send(id, session).then(() => true);
      const before = this.query.getEntity(id);
      // Not through the session, since a visitor may read a tournament too.
      const { doc } = await firstValueFrom(this.client.getTournamentById(id));
      if (session.ended) throw new Error('The user has changed while the tournament was loading.');
      if (doc && this.givesWay(id, before)) this.take([doc]);
      if (this.copies.isUnsent(id)) await this.send(id, session);
      return !!doc;
    });
  }

  private inTurn<T>(work: (session: SyncSession) => Promise<T>): Promise<T> {
    const session = new SyncSession(this.auth);
    return this.turns.run(() => work(session));
  }

  private async pull(session: SyncSession): Promise<void> {
    const before = new Map(this.query.getAll().map((one) => [one.id, one]));
    const listed = await session.request((userId) =>
      readAllPages((page) => this.client.getUserTournaments(userId, page), { strict: true }),
    );
    if (!listed) return;
    const listedIds = new Set(listed.map(({ id }) => id));
    const missing = [...before.keys()].filter((id) => !listedIds.has(id));
    const own = missing.filter((id) => this.copies.isOwn(before.get(id)));
    // While nothing is known of them, they stay.
    const lost = own.length ? await this.findLost(own, session).catch(() => undefined) : [];
    if (session.ended) return;
    const givesWay = (id: string) => this.givesWay(id, before.get(id));
    transaction(() => {
      this.take(listed.filter(({ id }) => givesWay(id)));
      this.store.remove(missing.filter((id) => givesWay(id) && !(lost ?? own).includes(id)));
      const unsent = this.query.getMany(lost ?? []).filter((one) => !isDirty(one));
      this.copies.put(unsent.map((one) => ({ ...one, dirty: true })));
    });
  }

  /** Those that the back end has lost to an older backup, and not because they were deleted. */
  private async findLost(ids: string[], session: SyncSession): Promise<string[]> {
    return (await session.request((userId) => this.client.findUndeleted(userId, ids))) ?? [];
  }

  /** Whether an answer may replace or remove the copy, which was `before` when it was asked for. */
  private givesWay(id: string, before: Tournament | undefined): boolean {
    const stored = this.query.getEntity(id);
    return !this.copies.isOwn(stored ?? before) || (stored === before && !this.copies.isUnsent(id));
  }

  private take(fetched: readonly Tournament[]): void {
    const isNews = (one: Tournament) =>
      !equal(one, this.query.getEntity(one.id)) || this.copies.isVisitorsCopy(one.id);
    const news = fetched
      .map(withoutMarks)
      .map((one) =>
        this.copies.isOwn(one) ? one : withViewersTimers(one, this.query.getEntity(one.id)),
      )
      .filter(isNews);
    // After an older backup was restored, the host's copy may hold what the fetched one lacks.
    const isHosted = ({ id }: Tournament) =>
      this.copies.isOwn(this.query.getEntity(id)) && !this.copies.isVisitorsCopy(id);
    const hosted = news.filter(isHosted);
    this.copies.put(news.filter((one) => !hosted.includes(one)));
    for (const one of hosted) this.conflicts.settle(one);
  }

  private async send(id: string, session: SyncSession): Promise<void> {
    const sent = this.query.getEntity(id);
    if (!sent || !this.copies.isUnsent(id)) return;
    if (sent.deleted) this.sentDeletions.add(id);
    const reply = await session.request(() => this.client.saveTournament(sent));
    if (reply?.doc?.id !== id) throw new Error('The back end has not saved the tournament.');
    if (!sent.deleted) this.sentDeletions.delete(id);
    if (reply.doc.deleted && this.query.getEntity(id)?.deleted) return this.store.remove(id);
    this.conflicts.settle(reply.doc, reply);
  }
}
