import type { FastifyRequest } from 'fastify';
import { createHmac, randomUUID, timingSafeEqual } from 'node:crypto';
import type { Database } from '../database';
import { HttpError } from '../http/http-error';
import type { User, Users } from './users';

/** Every start of the application renews its token, so this is how long a device may lie unused. */
const TOKEN_SECONDS = 365 * 86_400;

export interface Session {
  id: string;
  userId: string;
}

export interface SignInReply {
  user: User;
  token: string;
}

interface Claims {
  sub: string;
  sid: string;
  exp: number;
}

type Caller = Pick<FastifyRequest, 'headers'>;

const encode = (record: object) => Buffer.from(JSON.stringify(record)).toString('base64url');

/** Signed-in devices. A JSON web token names its session, and counts as long as that is stored. */
export class Sessions {
  constructor(
    private readonly database: Database,
    private readonly users: Users,
    private readonly key: Buffer,
  ) {
    database.exec(`CREATE TABLE IF NOT EXISTS sessions (
      id TEXT PRIMARY KEY,
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE
    )`);
  }

  start(userId: string): SignInReply {
    const id = randomUUID();
    this.database.run('INSERT INTO sessions VALUES (?, ?)', id, userId);
    return this.renew({ id, userId });
  }

  renew({ id, userId }: Session): SignInReply {
    const claims: Claims = {
      sub: userId,
      sid: id,
      exp: Math.floor(Date.now() / 1000) + TOKEN_SECONDS,
    };
    const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`;
    return { user: this.users.get(userId), token: `${content}.${this.sign(content)}` };
  }

  /** Signs a user out everywhere, or everywhere else. */
  endAll(userId: string, except?: Session): void {
    this.database.run(
      'DELETE FROM sessions WHERE user_id = ? AND id != ?',
      userId,
      except?.id ?? '',
    );
  }

  /** The session of a request; nothing without a token that is ours, current and not ended. */
  find({ headers }: Caller): Session | undefined {
    const [, content, payload, signature] =
      /^JWT ([\w-]+\.([\w-]+))\.([\w-]{43})$/.exec(headers.authorization ?? '') ?? [];
    if (!content || !payload || !signature) return undefined;
    if (!timingSafeEqual(Buffer.from(signature), Buffer.from(this.sign(content)))) return undefined;
    const { sid, exp } = JSON.parse(Buffer.from(payload, 'base64url').toString()) as Claims;
    if (exp * 1000 <= Date.now()) return undefined;
    return this.database.get<Session>(
      'SELECT id, user_id AS userId FROM sessions WHERE id = ?',
      sid,
    );
  }

  /** Refuses with 401 when nobody is signed in, and with 403 when it is not the given user. */
  require(request: Caller, userId?: string): Session {
    const session = this.find(request);
    if (!session) throw new HttpError(401, 'Please sign in.');
    if (userId !== undefined && userId !== session.userId) {
      throw new HttpError(403, 'This belongs to another account.');
    }
    return session;
  }

  /** Refuses with 401 when the session has ended since it was found. */
  requireStillOpen({ id }: Session): void {
    if (!this.database.get('SELECT 1 FROM sessions WHERE id = ?', id)) {
      throw new HttpError(401, 'Please sign in.');
    }
  }

  requireAdmin(request: Caller): void {
    if (this.users.get(this.require(request).userId).role !== 'admin') {
      throw new HttpError(403, 'This is for administrators only.');
    }
  }

  private sign(content: string): string {
    return createHmac('sha256', this.key).update(content).digest('base64url');
  }
}
