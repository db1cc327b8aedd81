import { setOwn } from '#util';
import { cleanJSON } from './clean-json';
import type { PushData, PushMessage, RawPushMessage } from './push-message';

/** Native shells flatten a notification's fields into the data: "gcm.notification.title". */
const FIELD_PREFIX = 'gcm.notification.';

const recordOf = (value: unknown): PushData =>
  value && typeof value === 'object' ? (value as PushData) : {};

/** Extends the message's notification (or the message itself) in place, and returns it. */
export function unifyPushMessage(
  message: RawPushMessage | null | undefined,
  ...furtherData: unknown[]
): PushMessage {
  const base = message?.notification ?? message ?? {};
  if (message) base.click_action = message.action || message.notification?.action || '';

  const merged = [message?.data, message?.notification?.data, ...furtherData].reduce<PushData>(
    (data, more) => ({ ...data, ...recordOf(more) }),
    {},
  );
  // Firebase wraps the whole payload of a notification that it shows.
  let data = { ...recordOf(recordOf(merged['FCM_MSG'])['data'] ?? merged) };

  for (const [key, value] of Object.entries(data)) {
    const at = key.indexOf(FIELD_PREFIX);
    if (at < 0) continue;
    const field = key.slice(at + FIELD_PREFIX.length);
    if (field === 'data') data = { ...data, ...recordOf(cleanJSON(value ?? '{}')) };
    else setOwn(base, field, value);
    delete data[key];
  }
  base.data = data;
  return base;
}
