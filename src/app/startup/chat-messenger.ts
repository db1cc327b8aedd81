/*
 * Provides one shared chat messenger, built when first injected from the function set in the
 * environment.
 */
import { InjectionToken } from '@angular/core';
import { Environment } from '#core';
import { type ChatMessenger, widgetMessenger } from '#platform';

export const CHAT_MESSENGER = new InjectionToken<ChatMessenger>('CHAT_MESSENGER', {
  factory: () => widgetMessenger(Environment.SUPPORT_CHAT_FUNCTION),
});
