import { TaskQueue } from '#util';
import type { Session } from '../accounts/sessions';
import type { User } from '../accounts/users';
import type { Backend } from '../backend';
import type { JsonSchema } from '../http/schema';
import { PROTOCOL_VERSION, ResError } from './res-protocol';
import { LIVE_PARAMS } from './simulation-schemas';
import type { Subscriber } from './subscriber';
import type { ReadParams, TableCalls } from './table-calls';

interface Request {
  id?: unknown;
  method?: unknown;
  params?: unknown;
}

export interface LiveSocket {
  send(message: object): void;
  subscriber: Subscriber;
  isValid(schema: JsonSchema, value: unknown): boolean;
}

/** A null result would make the client library throw. */
const DONE = { payload: null };

/** Answers the RES requests of one socket. */
export class LiveConnection {
  private token?: string;
  /** The session of the last request. */
  private session?: Session;
  private readonly queue = new TaskQueue();

  constructor(
    private readonly backend: Pick<Backend, 'sessions' | 'users'>,
    private readonly calls: TableCalls,
    private readonly socket: LiveSocket,
  ) {}

  /** A session can end between two requests, as it does when the password is changed elsewhere. */
  isSignedIn(): boolean {
    return this.backend.sessions.isOpen(this.session);
  }

  /** Requests are answered in order, although checking a token takes a moment. */
  receive(text: string): void {
    this.queue.run(() => this.answer(text)).catch(console.error);
  }

  private async answer(text: string): Promise<void> {
    const { id, method, params } = parse(text);
    // Without an id there is nobody to answer to.
    if (typeof id !== 'number' && typeof id !== 'string') return;
    const read = <Params>(schema: keyof typeof LIVE_PARAMS) => {
      const value = params ?? {};
      if (!this.socket.isValid(LIVE_PARAMS[schema], value)) throw new ResError('invalidParams');
      return value as Params;
    };
    try {
      if (typeof method !== 'string') throw new ResError('invalidRequest');
      if (method === 'auth.account.token') {
        this.token = undefined;
        this.token = read<{ token: string }>('token').token;
      }
      this.session = await this.backend.sessions.ofToken(this.token);
      const user = this.session && this.backend.users.get(this.session.userId);
      // Nothing waits from here on, so no event can come between a subscription and its answer.
      this.socket.send({ id, result: this.dispatch(method, user, read) });
    } catch (error) {
      if (!(error instanceof ResError)) console.error(error);
      const { code, message } = error instanceof ResError ? error : new ResError('internalError');
      this.socket.send({ id, error: { code, message } });
    }
  }

  private dispatch(method: string, user: User | undefined, params: ReadParams): object {
    if (method === 'version') return { protocol: PROTOCOL_VERSION };
    const [, type, target = ''] = /^(subscribe|unsubscribe|call|auth)\.(.+)$/.exec(method) ?? [];
    if (!type) throw new ResError('invalidRequest');
    if (type === 'unsubscribe') {
      this.socket.subscriber.unsubscribe(target, params<{ count?: number }>('unsubscribe').count);
      return DONE;
    }
    if (type === 'auth' && target !== 'account.token') throw new ResError('methodNotFound');
    if (!user) throw new ResError('accessDenied');
    if (type === 'subscribe') {
      this.calls.checkReader(user, target);
      return this.socket.subscriber.subscribe(target);
    }
    if (type === 'call') {
      const point = target.lastIndexOf('.');
      this.calls.call(user, target.slice(0, point), target.slice(point + 1), params);
    }
    return DONE;
  }
}

function parse(text: string): Request {
  try {
    return (JSON.parse(text) as Request | null) ?? {};
  } catch {
    return {};
  }
}
