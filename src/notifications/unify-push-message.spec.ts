/*
 * Checks with a table of messages that unifyPushMessage() brings differing shapes to one form of
 * title, body, click action and data.
 */
import type { RawPushMessage } from './push-message';
import { unifyPushMessage } from './unify-push-message';

describe('unifyPushMessage', () => {
  // A row holds its name, the message and the expected result. Only the null row lacks
  // click_action, which is set just when there is a message; without an action it is ''.
  it.each<[string, RawPushMessage | null, object]>([
    ['nothing', null, { data: {} }],
    [
      "a click, in which the notification's data wins",
      { action: 'open', data: { a: 1, b: 1 }, notification: { title: 'T', data: { b: 2 } } },
      { title: 'T', click_action: 'open', data: { a: 1, b: 2 } },
    ],
    [
      'a payload that Firebase wrapped',
      { data: { FCM_MSG: { data: { target: '/decks' } }, other: 1 } },
      { click_action: '', data: { target: '/decks' } },
    ],
    [
      'flattened fields',
      { data: { 'gcm.notification.body': 'B', 'gcm.notification.data': '{"target":"/x"}', a: 1 } },
      { body: 'B', click_action: '', data: { target: '/x', a: 1 } },
    ],
    [
      'flattened data that is no JSON',
      { data: { 'gcm.notification.data': '{' } },
      { click_action: '', data: {} },
    ],
  ])('reads %s', (_, message, unified) => {
    expect(unifyPushMessage(message)).toEqual(unified);
  });
});
