import { Service } from '@angular/core';
import { type Observable, of } from 'rxjs';
import { type DocResult, emptyDocResult, RestApi } from '../api';
import type { UserRecord } from '../auth';
import type { DiscordDetails } from './preferences';
import { UsersServiceAddress } from './users-module';

/** What the back end knows about signing up with an e-mail address. */
export interface SignupStatus {
  email: string;
  /** The back end's code for the case. */
  status: string;
  /** An account with this address exists. */
  account: boolean;
  /** Whether that account can sign in with a password. */
  password: boolean;
  /** The sign-in providers linked to it. */
  providers: string[];
}

type Tag = string | null | undefined;
type TaggedUser = Pick<UserRecord, 'id' | 'tags'>;
type TagReply = Observable<string | DocResult<never>>;

/** Sign-up status, account tags and the Discord link, on the main back end. */
@Service()
export class UsersClient {
  private readonly api = new RestApi(UsersServiceAddress);

  getSignupStatus(email: string | null | undefined): Observable<DocResult<SignupStatus>> {
    return this.api.post(['signup', 'status'], { email });
  }

  tagUser(user: TaggedUser, tags: Tag | readonly Tag[]): TagReply {
    const names = [tags].flat().filter((name) => name != null);
    if (!names.length) return of(emptyDocResult());
    return this.api.text('POST', ['users', user.id, 'tags'], { body: { names } });
  }

  tagUserIfRequired(user: TaggedUser, tags: Tag | readonly Tag[]): TagReply {
    const missing = [tags].flat().filter((name) => name != null && !user.tags?.includes(name));
    return this.tagUser(user, missing);
  }

  getDiscordInviteURL(): Observable<string> {
    return this.api.text('GET', ['social', 'discord', 'invite_url']);
  }

  saveDiscordDetails(userId: string, details: DiscordDetails, verify: string): Observable<string> {
    const request = { body: details, query: { verify } };
    return this.api.text('POST', ['social', 'discord', userId], request);
  }

  unlinkDiscordDetails(userId: string): Observable<string> {
    return this.api.text('DELETE', ['social', 'discord', userId]);
  }

  triggerDiscordVerification(userId: string): Observable<string> {
    return this.api.text('POST', ['social', 'discord', userId, 'verify']);
  }
}
