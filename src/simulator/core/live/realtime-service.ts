import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type ResClient from 'resclient';
import { defer, distinctUntilChanged, map, type Observable, Subject } from 'rxjs';
import { AuthService } from '#core';
import { debugLog, type Nil } from '#util';
import { LIVE_DEBUG } from './live-debug';
import { LiveSocket, OPEN_LIVE_SOCKET } from './live-socket';
import { decompress, type LiveModel, RealtimeResource } from './realtime-resource';

const log = debugLog(LIVE_DEBUG, 'REALTIME:');

export const CONNECTION_ERROR = 'system.connectionError';
export const NOT_FOUND = 'system.notFound';
const ACCESS_DENIED = 'system.accessDenied';

/** The protocol's code of a failed request, such as "system.accessDenied". */
export function errorCodeOf(error: unknown): string | undefined {
  return (error as { code?: string } | Nil)?.code;
}

/** The client of the live channel. It loads resclient and opens the socket on first use. */
@Service()
export class RealtimeService {
  static sanitizeRid(rid: string | Nil): string {
    return rid?.trim() ?? '';
  }

  private readonly auth = inject(AuthService);
  private readonly openSocket = inject(OPEN_LIVE_SOCKET);
  private readonly resources = new Map<string, Promise<RealtimeResource>>();
  private readonly connections = new Subject<void>();
  private readonly losses = new Subject<string>();
  private loading?: Promise<ResClient>;
  private client?: ResClient;

  /** Emits whenever requests may succeed again: on every connection, and for every new user. */
  readonly connected$ = this.connections.asObservable();
  /** The ids of resources that the server says don't exist, as it may after a reconnection. */
  readonly notFound$ = this.losses.asObservable();
  readonly decompress = decompress;

  constructor() {
    this.auth.rawAuthenticatedUser$
      .pipe(
        map((user) => user?.id),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        if (!this.client?.connected) return;
        void this.authenticate(this.client).then(() => this.connections.next());
      });
    inject(DestroyRef).onDestroy(() => this.client?.disconnect());
  }

  ready(): Promise<ResClient> {
    return (this.loading ??= this.createClient().catch((error: unknown) => {
      this.loading = undefined;
      throw error;
    }));
  }

  isSubscribed(rid: string): boolean {
    return this.resources.has(rid);
  }

  /** Subscribes a resource once, and shares it. A subscription that failed is forgotten. */
  async get<T>(prefix: string, id: string): Promise<RealtimeResource<T>> {
    if (!prefix || !id) throw new Error('Must provide a resource prefix, and ID.');
    const rid = RealtimeService.sanitizeRid(`${prefix}.${id}`);
    log('requesting subscription to', rid);
    let entry = this.resources.get(rid);
    if (!entry) {
      this.resources.set(rid, (entry = this.acquire(rid)));
      entry.catch(() => this.resources.get(rid) === entry && this.resources.delete(rid));
    }
    return entry as Promise<RealtimeResource<T>>;
  }

  subscribe<T>(prefix: string, id: string): Observable<RealtimeResource<T>> {
    if (!prefix || !id) throw new Error('Must provide a resource prefix, and ID to subscribe to.');
    return defer(() => this.get<T>(prefix, id));
  }

  async unsubscribe(resourceId: string): Promise<void> {
    if (!resourceId) throw new Error('Must provide a resource ID to unsubscribe.');
    const rid = RealtimeService.sanitizeRid(resourceId);
    const entry = this.resources.get(rid);
    // Forgotten at once, or the next table would be handed a resource that is about to go deaf.
    this.resources.delete(rid);
    const resource = await entry?.catch(() => undefined);
    if (!resource) return;
    resource.detach();
    log('unsubscribed from resource', rid);
  }

  unsubscribeAll(test: (rid: string) => boolean = () => true): void {
    for (const rid of [...this.resources.keys()].filter(test)) void this.unsubscribe(rid);
  }

  async call(prefix: string, id: string, operation: string, params?: object): Promise<void> {
    if (!prefix || !id || !operation) {
      throw new Error('Must provide a resource prefix, ID, and operation to call.');
    }
    await this.send(`${prefix}.${id}`, operation, params);
  }

  async create(prefix: string, model: object): Promise<void> {
    if (!prefix || !model)
      throw new Error('Must provide a resource ID, and a data model to create.');
    await this.send(prefix, 'new', model);
    log('created', prefix);
  }

  async delete(prefix: string, id: string): Promise<void> {
    if (!prefix) throw new Error('Must provide a resource ID to delete.');
    await this.send(prefix, 'delete', { id });
  }

  /** Doesn't wait for the answer; `call` with "set" does. */
  async updateId(prefix: string, id: string, model: object): Promise<void> {
    if (!prefix || !id || !model) {
      throw new Error('Must provide a resource prefix, ID, and a data model to update.');
    }
    const client = await this.ready();
    client.setModel(`${prefix}.${id}`, model).catch((error: unknown) => log('set failed', error));
  }

  async noop(rid: string): Promise<unknown> {
    if (!rid) throw new Error('Must provide a resource ID to no-op.');
    if (!this.isSubscribed(rid)) {
      throw new Error(
        `No resource exists for ID ${rid}. Updates may only be applied to subscribed models.`,
      );
    }
    return this.send(rid, 'noop');
  }

  private async send(rid: string, operation: string, params?: object): Promise<unknown> {
    return (await this.ready()).call(rid, operation, params).catch(this.checkSignIn);
  }

  private async acquire(rid: string): Promise<RealtimeResource> {
    const client = await this.ready();
    log('requesting model', rid);
    const model = (await client.get(rid).catch(this.checkSignIn)) as unknown as LiveModel;
    log('subscription acquired', rid);
    return new RealtimeResource(rid, model, () => this.unsubscribe(rid));
  }

  private async createClient(): Promise<ResClient> {
    const [{ default: Client }] = await Promise.all([import('resclient'), this.auth.ready()]);
    const open = () => new LiveSocket(this.openSocket(), () => failOpenRequests(client));
    const client: ResClient = new Client(open as unknown as () => WebSocket);
    client.setOnConnect(() => this.authenticate(client));
    client.on('connect', () => this.connections.next());
    client.on('error', (error: { code?: string; rid?: string }) => {
      if (error.code === NOT_FOUND && error.rid) this.losses.next(error.rid);
    });
    return (this.client = client);
  }

  /**
   * Names the socket's user; without a token the server forgets the one it had. In `setOnConnect`
   * the request must leave before any `await`, and a refusal would hang the library.
   */
  private authenticate(client: ResClient): Promise<unknown> {
    const token = this.auth.getUser()?.token?.token ?? '';
    return client
      .authenticate('account', 'token', { token })
      .catch(this.checkSignIn)
      .catch(() => undefined);
  }

  /** A refusal may be all that a player hears of a sign-in that has ended, as by a new password. */
  private readonly checkSignIn = (error: unknown): never => {
    const isRefused = errorCodeOf(error) === ACCESS_DENIED;
    if (isRefused && this.auth.getUser()) void this.auth.renewAfterRefusal();
    throw error;
  };
}

function failOpenRequests(client: ResClient): void {
  const requests = client.requests as Record<string, { reject(error: unknown): void }>;
  for (const [id, request] of Object.entries(requests)) {
    delete requests[id];
    request.reject(Object.assign(new Error('Connection error'), { code: CONNECTION_ERROR }));
  }
}
