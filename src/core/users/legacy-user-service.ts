/*
 * Reads and writes account records through the legacy REST API, and derives the name and picture
 * that pages show from a record. Each request is turned into a promise of its first reply.
 * Deleting an account also ends the local session.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { md5 } from '#util';
import { RestApi } from '../api';
import { AuthService, type UserRecord } from '../auth';
import { Environment } from '../config';
import { UnsentPreferences } from './unsent-preferences';
import { userSearchTerm } from './user-search-term';
import { LegacyUsersServiceAddress } from './users-module';

const PLACEHOLDER_AVATAR = '/assets/img/avatar.svg';

type MaybeUser = UserRecord | null | undefined;

/** The account record on the legacy back end, and what pages show of it. */
@Service()
export class LegacyUserService {
  private readonly api = new RestApi(LegacyUsersServiceAddress);
  private readonly auth = inject(AuthService);
  private readonly unsent = inject(UnsentPreferences);

  saveUser(user: UserRecord): Promise<UserRecord> {
    return firstValueFrom(this.api.put<UserRecord>(['users', user.id], user));
  }

  async deleteUser(user: UserRecord): Promise<unknown> {
    // A failed request throws here, which leaves the unsent preferences and the session as they
    // were.
    const reply = await firstValueFrom(this.api.delete(['users', user.id]));
    // There is no account left that a sign-out could send them to.
    this.unsent.clear(user.id);
    await this.auth.logout();
    return reply;
  }

  getPairings(user: UserRecord): Promise<unknown[]> {
    return firstValueFrom(this.api.get<unknown[]>(['users', user.id, 'pairings']));
  }

  findUsers(input: string | null | undefined): Promise<UserRecord[]> {
    const term = userSearchTerm(input ?? '');
    console.log(`Searching for: [${term}]`);
    return firstValueFrom(this.api.get<UserRecord[]>(['users', ''], { query: { term } }));
  }

  getUserFirstName(user?: MaybeUser): string | null {
    // The full name is already trimmed, so the first piece is never empty: " Ada Quill" gives
    // "Ada".
    return this.getUserFullName(user)?.split(/\s/)[0] ?? null;
  }

  getUserFullName(user?: MaybeUser): string | null {
    // Without a user, the signed-in one counts. A name of nothing but blanks trims to an empty
    // text and becomes null.
    return (user ?? this.auth.user())?.profile?.name?.trim() || null;
  }

  getProfilePhoto(user: MaybeUser): string {
    // Unlike the name methods, this does not turn to the signed-in user: without a user or an
    // email, the support address decides the picture.
    const email = user?.local?.email || Environment.SUPPORT_EMAIL;
    return user?.profile?.photo || this.getGravatarURL(email, 50);
  }

  /** A drawn placeholder in a build without an avatar service. */
  getGravatarURL(email: string, size = 80): string {
    const service = Environment.images.AVATAR_URL;
    return service ? `${service}${md5(email)}.jpg?s=${size}&d=mm` : PLACEHOLDER_AVATAR;
  }
}
