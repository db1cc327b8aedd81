import { Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { RestApi } from '#core';
import { cleanJSON } from '#notifications';
import { Booleans } from '#util';
import { AdminServiceAddress } from './admin-module';

/** A critical notice also reaches those who have turned the general ones off. */
export type NoticeType = 'quivaneUpdates' | 'critical';

export interface AdminNotifyOptions {
  /** The data of the push message. A text is parsed as JSON. */
  payload?: string | object | null;
  nomail?: boolean;
  nopush?: boolean;
  type?: NoticeType;
  /** A dry run: the server answers with the number of recipients and sends nothing. */
  pretend?: boolean | string | null;
}

export interface AdminNotifyLocationOptions extends AdminNotifyOptions {
  lat: number;
  long: number;
  radiusMi: number;
}

/** Counts users and sends them notices. The server decides who may. */
@Service()
export class AdminClient {
  private readonly api = new RestApi(AdminServiceAddress);

  getUserCount(): Promise<unknown> {
    return firstValueFrom(this.api.get(['admin', 'users', 'count']));
  }

  getUserCountAtLocation(lat: number, long: number, radius: number): Promise<unknown> {
    return firstValueFrom(this.api.get(['users', 'count'], { query: { lat, long, radius } }));
  }

  getUserCreationRate(): Promise<unknown> {
    return firstValueFrom(this.api.get(['users', 'creation-rate']));
  }

  notifyAll(
    title: string,
    message: string,
    image: string,
    options: AdminNotifyOptions = {},
  ): Promise<unknown> {
    const { payload, nomail, nopush, type = 'quivaneUpdates', pretend } = readOptions(options);
    return this.notify('all', { title, message, image, payload, nomail, nopush, type, pretend });
  }

  notifyLocation(
    title: string,
    message: string,
    image: string,
    options: AdminNotifyLocationOptions,
  ): Promise<unknown> {
    const { lat, long, radiusMi: radius } = options;
    const body = { lat, long, radius, title, message, image, ...readOptions(options) };
    return this.notify('location', body);
  }

  /** `users` holds ids and e-mail addresses. */
  notifyIndividual(
    users: readonly string[],
    title: string,
    message: string,
    image: string,
    options: AdminNotifyOptions = {},
  ): Promise<unknown> {
    const { payload, nomail, type, pretend } = readOptions(options);
    return this.notify('users', { title, message, image, payload, nomail, users, type, pretend });
  }

  private notify(audience: string, body: object): Promise<unknown> {
    return firstValueFrom(this.api.post(['admin', 'notify', audience], body));
  }
}

/** The options as the server takes them. What is undefined stays out of the JSON body. */
function readOptions({ payload, nomail, nopush, type, pretend }: AdminNotifyOptions) {
  return {
    payload: payload === undefined ? undefined : cleanJSON(payload),
    nomail,
    nopush,
    type,
    pretend: pretend == null ? undefined : !Booleans.isFalseProperty(pretend),
  };
}
