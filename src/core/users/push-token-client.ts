import { Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { RestApi } from '../api';
import { LegacyUsersServiceAddress } from './users-module';

const TOKENS = ['push', 'tokens'];

/** Tells the back end where this device receives push notifications. */
@Service()
export class PushTokenClient {
  private readonly api = new RestApi(LegacyUsersServiceAddress);

  /** Registers the token for the signed-in user, or anonymously. */
  loginPush(token: string): Promise<unknown> {
    return firstValueFrom(this.api.post(TOKENS, { token }));
  }

  /** Detaches the token from its user. */
  logoutPush(token: string): Promise<unknown> {
    return firstValueFrom(this.api.delete([...TOKENS, token, 'userId']));
  }

  deletePush(token: string): Promise<unknown> {
    return firstValueFrom(this.api.delete([...TOKENS, token]));
  }
}
