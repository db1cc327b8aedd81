import { InjectionToken } from '@angular/core';

export interface ChatListeners {
  shown(): void;
  hidden(): void;
  unreadCountChanged(count: number): void;
}

/** The hosted support chat. Its script must have loaded before any of these is called. */
export interface ChatMessenger {
  /** Begins a conversation for the settings' workspace, and for the person whom they describe. */
  start(settings: object): void;
  shutDown(): void;
  /** Tells it of the page that shows now, and looks for new messages. */
  update(): void;
  show(): void;
  showNewMessage(text: string): void;
  hide(): void;
  listen(listeners: ChatListeners): void;
}

function command(name: string, ...values: unknown[]): void {
  (globalThis as { Intercom?: (...values: unknown[]) => void }).Intercom?.(name, ...values);
}

export const CHAT_MESSENGER = new InjectionToken<ChatMessenger>('CHAT_MESSENGER', {
  factory: () => ({
    start: (settings) => command('boot', settings),
    shutDown: () => command('shutdown'),
    update: () => command('update'),
    show: () => command('show'),
    showNewMessage: (text) => command('showNewMessage', text),
    hide: () => command('hide'),
    listen: ({ shown, hidden, unreadCountChanged }) => {
      command('onShow', shown);
      command('onHide', hidden);
      command('onUnreadCountChange', unreadCountChanged);
    },
  }),
});
