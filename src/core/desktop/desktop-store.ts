import { firstValueFrom, Observable } from 'rxjs';
import { Uuids } from '#util';
import type { DesktopBridgeService } from './desktop-bridge-service';

export interface StoreRequest {
  /** Ties the reply to the request. */
  id: string;
  /** Absent for the shell's default store. */
  name?: string;
  /** Absent or null for the whole document. */
  key?: string | null;
  value?: unknown;
}

const STORE_KEEPER = 'workers';

/** A key-value store on the desktop shell's disk. A request without a reply stays pending. */
export class DesktopStore {
  constructor(
    private readonly bridge: Pick<DesktopBridgeService, 'on' | 'send'>,
    readonly name?: string,
  ) {}

  clear(): Promise<unknown> {
    return this.request('clear');
  }

  delete(key: string): Promise<unknown> {
    return this.request('delete', { key });
  }

  get<T>(key: string): Promise<T | undefined> {
    return this.request('get', { key });
  }

  getDocument<T>(): Promise<T | undefined> {
    return this.request('get');
  }

  set(key: string, value: unknown): Promise<unknown> {
    return this.request('set', { key, value });
  }

  setDocument(value: unknown): Promise<unknown> {
    return this.request('set', { key: null, value });
  }

  getObservable<T>(key: string): Observable<T> {
    const request: StoreRequest = { id: Uuids.generateUUID(), name: this.name, key };
    const replies = `store-subscribe-resp-${request.id}`;
    return new Observable<T>((subscriber) => {
      this.bridge.on<T>(replies).subscribe(subscriber);
      this.bridge.send(STORE_KEEPER, 'store-subscribe', request);
      return () => this.bridge.send(STORE_KEEPER, `${replies}-unsubscribe`, request);
    });
  }

  private request<T>(word: string, fields: Pick<StoreRequest, 'key' | 'value'> = {}) {
    const request: StoreRequest = { id: Uuids.generateUUID(), name: this.name, ...fields };
    // Listening comes first, so that no reply is too fast. Outside the shell there is nothing.
    const replies$ = this.bridge.on<T>(`store-${word}-resp-${request.id}`);
    const reply = firstValueFrom(replies$, { defaultValue: undefined });
    this.bridge.send(STORE_KEEPER, `store-${word}`, request);
    return reply;
  }
}
