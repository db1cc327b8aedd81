import { hasSeen } from '#util';
import type { User } from '../accounts/users';
import { parseRid, ResError, ROOT_RID } from './res-protocol';
import type { LIVE_PARAMS } from './simulation-schemas';
import type { Seat, Simulations } from './simulations';
import type { Subscriber } from './subscriber';

const MAX_PARTICIPANTS = 4;

/** Checks a call's parameters against the named schema, and returns them. */
export type ReadParams = <Params>(schema: keyof typeof LIVE_PARAMS) => Params;

type Player = Partial<Seat> & { id: string };

interface NewTable {
  id: string;
  source?: string;
  sourceId: string;
  metadata?: object;
  participants: Player[];
}

function allowIf(condition: unknown): asserts condition {
  if (!condition) throw new ResError('accessDenied');
}

function mayJoin({ role }: User): boolean {
  return role === 'admin' || role === 'beta';
}

/** The calls of the live channel: who may make them, and who hears of them. */
export class TableCalls {
  readonly subscribers = new Set<Subscriber>();

  constructor(private readonly simulations: Simulations) {}

  call(user: User, rid: string, operation: string, params: ReadParams): void {
    if (rid === ROOT_RID && operation === 'new') return this.create(user, params('new'));
    if (rid === ROOT_RID && operation === 'delete') return this.delete(user, params('delete'));
    const resource = parseRid(rid);
    if (!resource) throw new ResError(rid === ROOT_RID ? 'methodNotFound' : 'notFound');
    const { id } = resource;
    const hostId = this.hostOf(id);
    if (operation === 'noop') return;
    if (resource.kind === 'seat' && operation === 'set') {
      return this.set(user, id, resource.userId, params('set'));
    }
    if (resource.kind === 'table' && operation === 'join')
      return this.join(user, id, params('join'));
    if (resource.kind === 'table' && operation === 'leave') {
      return this.leave(user, id, hostId, params('leave'));
    }
    throw new ResError('methodNotFound');
  }

  /** A table shows every hand and library, so only those may read it who sit there or may join. */
  mayRead(user: User, id: string): boolean {
    return mayJoin(user) || this.simulations.participantIds(id).includes(user.id);
  }

  /** Refuses the subscription of a resource that the user may not read. */
  checkReader(user: User, rid: string): void {
    const id = parseRid(rid)?.id;
    if (!id || !this.simulations.hostOf(id)) throw new ResError('notFound');
    allowIf(this.mayRead(user, id));
  }

  /** Ends the tables that a user hosts, and frees the user's seats at the others. */
  dismiss(userId: string): void {
    for (const { id, sourceId } of this.simulations.ofUser(userId)) {
      if (sourceId === userId) this.simulations.delete(id);
      else this.simulations.leave(id, userId);
      this.announceSeats(id);
    }
  }

  private create(
    user: User,
    { id, source = 'user', sourceId, metadata = {}, participants }: NewTable,
  ): void {
    const [host, ...others] = participants;
    allowIf(user.role === 'admin' && source === 'user' && sourceId === user.id);
    allowIf(host?.id === user.id && !others.length && !this.simulations.hostOf(id));
    this.simulations.create(id, user.id, metadata, host);
  }

  private delete(user: User, { id }: { id: string }): void {
    allowIf(this.hostOf(id) === user.id);
    this.simulations.delete(id);
    this.announceSeats(id);
  }

  private join(user: User, id: string, { id: playerId, deck, state }: Player): void {
    allowIf(mayJoin(user) && playerId === user.id);
    const seated = this.simulations.participantIds(id);
    if (seated.includes(user.id)) return;
    allowIf(seated.length < MAX_PARTICIPANTS);
    this.simulations.join(id, user.id, { deck, state });
    this.announceSeats(id);
  }

  private leave(user: User, id: string, hostId: string, { id: playerId }: { id: string }): void {
    allowIf(playerId !== hostId && (user.id === playerId || user.id === hostId));
    if (!this.simulations.participantIds(id).includes(playerId)) return;
    this.simulations.leave(id, playerId);
    this.announceSeats(id);
  }

  /**
   * Refuses a seat from a device that has not seen the seat as it is, since the player has gone on
   * with another one. A client that sends no clock counts as one more device, which has seen all.
   */
  private set(user: User, id: string, playerId: string, fields: Partial<Seat>): void {
    const seat = this.simulations.participant(id, playerId);
    allowIf(playerId === user.id && seat);
    const clock = fields.clock ?? { ...seat.clock, other: (seat.clock['other'] ?? 0) + 1 };
    if (!hasSeen(clock, seat.clock)) throw new ResError('outdated');
    const changed = this.simulations.set(id, playerId, { ...fields, clock });
    if (!Object.keys(changed).length) return;
    for (const subscriber of this.subscribers) subscriber.seatChanged(id, playerId, changed);
  }

  private hostOf(id: string): string {
    const hostId = this.simulations.hostOf(id);
    if (!hostId) throw new ResError('notFound');
    return hostId;
  }

  private announceSeats(id: string): void {
    for (const subscriber of this.subscribers) subscriber.seatsChanged(id);
  }
}
