import type { FastifyRequest } from 'fastify';
import { errors, jwtVerify, SignJWT } from 'jose';
import { randomUUID } from 'node:crypto';
import type { Database } from '../database';
import { HttpError } from '../http/http-error';
import type { User, Users } from './users';

/** Every start of the application renews its token, so this is how long a device may lie unused. */
const TOKEN_SECONDS = 365 * 86_400;

export interface Session {
  id: string;
  userId: string;
  /** Who signed in as this user to help them. The session ends with that administrator's role. */
  adminId?: string | null;
}

export interface SignInReply {
  user: User;
  token: string;
}

const ALGORITHM = 'HS256';

/** Signed-in devices. A JSON web token names its session, and counts as long as that is stored. */
export class Sessions {
  /** The session id in the valid token of each request under way. */
  private readonly claimed = new WeakMap<FastifyRequest, string>();

  constructor(
    private readonly database: Database,
    private readonly users: Users,
    private readonly key: Buffer,
  ) {
    database.exec(`CREATE TABLE IF NOT EXISTS sessions (
      id TEXT PRIMARY KEY,
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE
    );
    CREATE TABLE IF NOT EXISTS debug_sessions (
      session_id TEXT PRIMARY KEY REFERENCES sessions ON DELETE CASCADE,
      admin_id TEXT NOT NULL
    )`);
  }

  start(userId: string): Session {
    const id = randomUUID();
    this.database.run('INSERT INTO sessions VALUES (?, ?)', id, userId);
    return { id, userId };
  }

  /** Signs an administrator in as another user. */
  startDebugging(userId: string, { adminId, userId: ownId }: Session): Session {
    return this.database.transaction(() => {
      const session = this.start(userId);
      // Through a second administrator's account, it is still the first one who debugs.
      this.database.run('INSERT INTO debug_sessions VALUES (?, ?)', session.id, adminId ?? ownId);
      return session;
    });
  }

  /** The user with a new token for the session. */
  async signInReply({ id, userId }: Session): Promise<SignInReply> {
    const user = this.users.get(userId);
    const token = await new SignJWT({ sub: userId, sid: id })
      .setProtectedHeader({ alg: ALGORITHM, typ: 'JWT' })
      .setExpirationTime(Math.floor(Date.now() / 1000) + TOKEN_SECONDS)
      .sign(this.key);
    return { user, token };
  }

  /**
   * Verifies a request's token, once and before its route runs. That takes an `await`; `find` and
   * `require` then need none, and can be called inside a transaction.
   */
  async readToken(request: FastifyRequest): Promise<void> {
    const token = /^JWT (\S+)$/.exec(request.headers.authorization ?? '')?.[1];
    const sid = await this.sessionIdIn(token);
    if (sid) this.claimed.set(request, sid);
  }

  /** Like `find`, for a token that came some other way than in a request's header. */
  async ofToken(token: string | undefined): Promise<Session | undefined> {
    return this.stored(await this.sessionIdIn(token));
  }

  /** Signs a user out everywhere, or everywhere else, also from the accounts that they debug. */
  endAll(userId: string, except?: Session): void {
    this.database.run(
      `DELETE FROM sessions WHERE id != ?
       AND (user_id = ? OR id IN (SELECT session_id FROM debug_sessions WHERE admin_id = ?))`,
      except?.id ?? '',
      userId,
      userId,
    );
  }

  /** The session of a request; nothing without a token that is ours, current and not ended. */
  find(request: FastifyRequest): Session | undefined {
    return this.stored(this.claimed.get(request));
  }

  /** Refuses with 401 when nobody is signed in, and with 403 when it is not the given user. */
  require(request: FastifyRequest, userId?: string): Session {
    const session = this.find(request);
    if (!session) throw new HttpError(401, 'Please sign in.');
    if (userId !== undefined && userId !== session.userId) {
      throw new HttpError(403, 'This belongs to another account.');
    }
    return session;
  }

  /** Refuses with 401 when the session has ended since it was found. */
  requireStillOpen(session: Session): void {
    if (!this.isOpen(session)) throw new HttpError(401, 'Please sign in.');
  }

  isOpen(session: Session | undefined): boolean {
    return !!this.stored(session?.id);
  }

  requireAdmin(request: FastifyRequest): void {
    if (!this.users.isAdmin(this.require(request).userId)) {
      throw new HttpError(403, 'This is for administrators only.');
    }
  }

  private async sessionIdIn(token: string | undefined): Promise<string | undefined> {
    if (!token) return undefined;
    try {
      const { payload } = await jwtVerify<{ sid: string }>(token, this.key, {
        algorithms: [ALGORITHM],
      });
      return payload.sid;
    } catch (error) {
      if (error instanceof errors.JOSEError) return undefined;
      throw error;
    }
  }

  private stored(id: string | undefined): Session | undefined {
    if (!id) return undefined;
    const session = this.database.get<Session>(
      `SELECT id, user_id AS userId, admin_id AS adminId
       FROM sessions LEFT JOIN debug_sessions ON session_id = id WHERE id = ?`,
      id,
    );
    return session?.adminId && !this.users.isAdmin(session.adminId) ? undefined : session;
  }
}
