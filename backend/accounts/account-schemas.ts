import { Schema } from '../http/schema';
import { MAX_PASSWORD_LENGTH, MIN_PASSWORD_LENGTH } from './passwords';

/** An address to keep. It is printed in mails, so it may hold no control characters. */
export const EMAIL = { ...Schema.text(254), pattern: '^ *[^\\s@\\p{C}]+@[^\\s@\\p{C}]+ *$' };

export const NEW_PASSWORD = Schema.text(MAX_PASSWORD_LENGTH, MIN_PASSWORD_LENGTH);

export const USER_PARAMS = Schema.record({ userId: Schema.id });

export interface UserParams {
  userId: string;
}
