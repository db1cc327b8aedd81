import { cleanJSON } from '#notifications';
import { EMAIL_PATTERN } from '#ui';
import { Strings, Uuids } from '#util';

const PATH_OR_URL = /^(\/|https?:\/\/)/i;
const IMAGE_ENDING = /\.(png|jpg|jpeg|bmp)/;

/** The fields of a notice that make up its push data. */
export interface PayloadFields {
  payload: string;
  target: string;
  targetForce: boolean;
}

/** The record or list that a JSON text stands for; nothing for any other text. */
function recordIn(text: string): object | undefined {
  const value = cleanJSON(text);
  return value && typeof value === 'object' ? value : undefined;
}

export function splitUserIdEmails(text: string): string[] {
  return text.split(/[\s,]+/).filter(Boolean);
}

export function isValidPayload(text: string): boolean {
  return Strings.isNilOrEmpty(text) || !!recordIn(text);
}

export function isValidImage(text: string): boolean {
  return Strings.isNilOrEmpty(text) || (PATH_OR_URL.test(text) && IMAGE_ENDING.test(text));
}

/** A path, a URL, or route commands as JSON: `["/decks", "new"]`. */
export function isValidTarget(text: string): boolean {
  return isValidPayload(text) || PATH_OR_URL.test(text);
}

export function areValidUsers(text: string): boolean {
  return splitUserIdEmails(text).every((user) => Uuids.isUUID(user) || EMAIL_PATTERN.test(user));
}

export function hasPayloadTarget({ target }: PayloadFields): boolean {
  return !Strings.isNilOrEmpty(target);
}

/** The push data: the Data text as typed or, with a Link, its members joined by the target. */
export function getPayload(fields: PayloadFields): string | object | undefined {
  const { payload, target, targetForce } = fields;
  if (!hasPayloadTarget(fields)) return Strings.isNilOrEmpty(payload) ? undefined : payload;
  return { ...recordIn(payload), target, target_force: String(targetForce) };
}
