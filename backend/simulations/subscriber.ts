import { parseRid, ResError, seatRid, seatsRid, tableRid, toModel } from './res-protocol';
import type { Simulations } from './simulations';

/**
 * What one socket has subscribed, and the events that follow from it. A client throws on an event
 * for a resource that it doesn't hold, so nothing else may be sent.
 */
export class Subscriber {
  /** How often each resource is subscribed. */
  private readonly counts = new Map<string, number>();
  /** For each subscribed collection, the participants in it as this client knows them. */
  private readonly listed = new Map<string, string[]>();

  constructor(
    private readonly simulations: Simulations,
    private readonly send: (message: object) => void,
  ) {}

  /** Returns the resource, a collection with the models in it. */
  subscribe(rid: string): object {
    const resources = this.read(rid);
    this.counts.set(rid, (this.counts.get(rid) ?? 0) + 1);
    return resources;
  }

  unsubscribe(rid: string, count = 1): void {
    const left = (this.counts.get(rid) ?? 0) - count;
    if (left > 0) return void this.counts.set(rid, left);
    this.counts.delete(rid);
    this.listed.delete(rid);
  }

  /** A model that came with the collection isn't subscribed by itself, but is held all the same. */
  seatChanged(id: string, userId: string, changed: object): void {
    const rid = seatRid(id, userId);
    if (this.counts.has(rid) || this.listed.get(seatsRid(id))?.includes(userId)) {
      this.emit(rid, 'change', { values: toModel(changed) });
    }
  }

  /** Somebody joined or left, or the table is gone. */
  seatsChanged(id: string): void {
    const [table, seats] = [tableRid(id), seatsRid(id)];
    const known = this.listed.get(seats);
    if (!known && !this.counts.has(table)) return;
    const simulation = this.simulations.get(id);
    const participants = simulation?.participants ?? [];
    if (known) {
      const ids = participants.map((participant) => participant.id);
      for (const [idx, userId] of [...known.entries()].reverse()) {
        if (!ids.includes(userId)) this.emit(seats, 'remove', { idx });
      }
      for (const [idx, participant] of participants.entries()) {
        if (known.includes(participant.id)) continue;
        const rid = seatRid(id, participant.id);
        this.emit(seats, 'add', { idx, value: { rid }, models: { [rid]: toModel(participant) } });
      }
      this.listed.set(seats, ids);
    }
    if (simulation && this.counts.has(table)) {
      this.emit(table, 'change', {
        values: toModel({ participants, updated: simulation.updated }),
      });
    }
  }

  private read(rid: string): object {
    const resource = parseRid(rid);
    const found =
      resource?.kind === 'seat'
        ? this.simulations.participant(resource.id, resource.userId)
        : resource && this.simulations.get(resource.id);
    if (!found) throw new ResError('notFound');
    if (resource?.kind !== 'seats' || !('participants' in found)) {
      return { models: { [rid]: toModel(found) }, collections: {} };
    }
    const models = found.participants.map(
      (one) => [seatRid(found.id, one.id), toModel(one)] as const,
    );
    this.listed.set(
      rid,
      found.participants.map(({ id }) => id),
    );
    return {
      models: Object.fromEntries(models),
      collections: { [rid]: models.map(([seat]) => ({ rid: seat })) },
    };
  }

  private emit(rid: string, name: string, data: object): void {
    this.send({ event: `${rid}.${name}`, data });
  }
}
