import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, firstValueFrom, map, type Observable, of, switchMap } from 'rxjs';
import { AuthService, type DocResult, StorageService, SyncSession } from '#core';
import type { Deck } from '#decks/core';
import { equal, type Nil, Uuids } from '#util';
import { getCurrentRoundNumber, withoutMarks } from '../rules';
import type { Tournament } from '../tournament';
import { edited, isDirty } from './local-marks';
import { TournamentCopies } from './tournament-copies';
import { TournamentSync } from './tournament-sync';
import { TournamentsClient } from './tournaments-client';
import { TournamentsQuery } from './tournaments-query';
import { type TournamentsState, TournamentsStore } from './tournaments-store';

/** Stores and moves tournaments for the pages. The rules are functions of their own. */
@Service()
export class TournamentsService {
  private readonly auth = inject(AuthService);
  private readonly client = inject(TournamentsClient);
  private readonly copies = inject(TournamentCopies);
  private readonly remote = inject(TournamentSync);
  private readonly storage = inject(StorageService);
  private readonly store = inject(TournamentsStore);

  readonly query = inject(TournamentsQuery);
  readonly isDirty = isDirty;
  /** Where the listing of the user's tournaments stands. */
  readonly lastSync = this.remote.lastSync.state;

  constructor() {
    this.auth.deauthenticated$.pipe(takeUntilDestroyed()).subscribe(() => this.reset());
  }

  /** Unless `silent`, the copy is marked dirty and gets the time. */
  saveTournamentLocal(tourney: Tournament, { silent = false } = {}): void {
    this.copies.put([silent ? tourney : edited(tourney, this.query.getEntity(tourney.id))]);
    // Other tabs must have the change before they make one of their own.
    void this.storage.flush();
  }

  /** The stored copy, unless it has moved on to another round or status than the one `shown`. */
  getStored(shown: Tournament): Tournament | undefined {
    const stored = this.query.getEntity(shown.id);
    if (stored?.status !== shown.status) return undefined;
    return getCurrentRoundNumber(stored) === getCurrentRoundNumber(shown) ? stored : undefined;
  }

  /** Applies an operation to the copy of `getStored`, if any, and saves the result if it differs. */
  change(shown: Tournament, operation: (stored: Tournament) => Tournament): Tournament | undefined {
    const stored = this.getStored(shown);
    if (!stored) return undefined;
    const changed = operation(stored);
    if (!equal(changed, stored)) this.saveTournamentLocal(changed);
    return changed;
  }

  /** The reply's `doc` is clean, and is to be stored silently. */
  createTournamentRemote(tourney: Tournament): Observable<DocResult<Tournament>> {
    return defer(() => {
      // An earlier try whose answer was lost may have come here by a sync, and been played since.
      const id = this.copies.isUnsent(tourney.id) ? Uuids.generateUUID() : tourney.id;
      const request$ = this.client.createTournament({
        ...tourney,
        id,
        updated: new Date().toISOString(),
      });
      return new SyncSession(this.auth).request(() => request$);
    }).pipe(map((reply) => ({ doc: reply?.doc ? withoutMarks(reply.doc) : null })));
  }

  /** Sends the stored copy, if the user is its host and the back end lacks a change of it. */
  saveTournamentRemote({ id }: Tournament): Promise<void> {
    return this.remote.push(id);
  }

  /** Takes the back end's copy. The host's unsent copy is pushed instead. */
  async refreshTournament({ id }: Tournament): Promise<void> {
    if (!(await this.remote.refresh(id))) throw new Error('There is no such tournament.');
  }

  async getTournamentById(id: string): Promise<Tournament | undefined> {
    return (await firstValueFrom(this.client.getTournamentById(id))).doc ?? undefined;
  }

  /** Follows the stored copy, which is fetched first if there is none. */
  loadTournamentById(id: string): Observable<Tournament | undefined> {
    return defer(() =>
      this.query.hasEntity(id) ? of(true) : this.auth.ready().then(() => this.remote.refresh(id)),
    ).pipe(switchMap(() => this.query.selectEntity(id)));
  }

  setActive(tourney: Tournament | Nil): void {
    if (tourney) this.store.setActive(tourney.id);
  }

  /** For a signed-in user only. */
  sync(): Promise<void> {
    return this.remote.sync();
  }

  /** The first page of the user's list. */
  async getUserTournaments(): Promise<Tournament[]> {
    const session = new SyncSession(this.auth);
    return (await session.request((id) => this.client.getUserTournaments(id)))?.docs ?? [];
  }

  /** Hides the tournament. The back end learns of it at the next sync. */
  deleteTournament(tourney: Tournament): void {
    this.saveTournamentLocal({ ...tourney, deleted: true }, { silent: true });
  }

  unDeleteTournament(tourney: Tournament): void {
    // A copy that is gone was sent and removed, perhaps by another tab.
    const wasSent = this.remote.wasDeletionSent(tourney.id) || !this.query.hasEntity(tourney.id);
    const restored = { ...tourney, deleted: false, ...(wasSent && { dirty: true }) };
    this.saveTournamentLocal(restored, { silent: true });
  }

  async join({ id }: Tournament, deck: Deck): Promise<void> {
    await firstValueFrom(this.client.joinTournament(id, this.auth.getUserId(), deck));
  }

  async getTournamentByCode(code: string): Promise<Tournament | undefined> {
    return (await firstValueFrom(this.client.getTournamentByCode(code))).doc ?? undefined;
  }

  loadTournamentByCode(code: string): Observable<Tournament | undefined> {
    return defer(async () => {
      const stored = this.query.getAll().find((one) => one.code === code);
      return stored ?? (await this.getTournamentByCode(code));
    }).pipe(switchMap((found) => (found ? this.loadTournamentById(found.id) : of(undefined))));
  }

  updateUI(changes: TournamentsState['ui']): void {
    this.store.updateUI(changes);
  }

  reset(): void {
    this.store.reset();
    this.remote.lastSync.reset();
  }
}
