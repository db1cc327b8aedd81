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

/** Talks to a widget whose script takes its commands through one function on the window. */
export function widgetMessenger(functionName: string): ChatMessenger {
  const command = (...words: unknown[]) => Reflect.get(globalThis, functionName)?.(...words);
  return {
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
  };
}
