import { InjectionToken } from '@angular/core';

/** The message channel to the process that hosts the desktop build. */
export interface DesktopShell {
  /** Hears the first argument of each message on a channel, until the result is called. */
  listen(channel: string, listener: (payload: unknown) => void): () => void;
  send(channel: string, ...args: unknown[]): void;
  sendSync(channel: string, ...args: unknown[]): unknown;
}

type ShellListener = (event: unknown, payload: unknown) => void;

interface ShellModule {
  ipcRenderer: Omit<DesktopShell, 'listen'> & {
    on(channel: string, listener: ShellListener): void;
    removeListener(channel: string, listener: ShellListener): void;
  };
}

function connect(): DesktopShell | null {
  const loadModule = (globalThis as { window?: { require?: unknown } }).window?.require;
  if (typeof loadModule !== 'function') return null;
  const { ipcRenderer: messages } = loadModule('electron') as ShellModule;
  return {
    listen(channel, listener) {
      const relay: ShellListener = (_event, payload) => listener(payload);
      messages.on(channel, relay);
      return () => messages.removeListener(channel, relay);
    },
    send: (channel, ...args) => messages.send(channel, ...args),
    sendSync: (channel, ...args) => messages.sendSync(channel, ...args),
  };
}

/** Connects to the desktop shell: null outside it, and a failure when it cannot be reached. */
export const DESKTOP_SHELL = new InjectionToken<() => DesktopShell | null>('DESKTOP_SHELL', {
  factory: () => connect,
});
