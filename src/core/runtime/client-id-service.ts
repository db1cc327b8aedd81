import { inject, Service } from '@angular/core';
import { Uuids } from '#util';
import { StorageService } from '../storage';

const KEY = 'ClientIdService_CLIENT_ID';

/** Gives the installation one lasting identifier, kept in two places in case one is emptied. */
@Service()
export class ClientIdService {
  private readonly storage = inject(StorageService);
  private lookUp?: Promise<string>;

  constructor() {
    this.getClientId().catch(() => undefined);
  }

  getClientId(): Promise<string> {
    // Overlapping calls share one look-up, or each would make an id of its own.
    return (this.lookUp ??= this.findOrCreate().finally(() => (this.lookUp = undefined)));
  }

  private async findOrCreate(): Promise<string> {
    const local = localStorage.getItem(KEY);
    if (local) return local;
    const storage = await this.storage.instance();
    const stored = await storage.get<string>(KEY);
    if (stored) return stored;

    const id = Uuids.generateUUID();
    localStorage.setItem(KEY, id);
    storage.set(KEY, id).catch(console.error);
    return id;
  }
}
