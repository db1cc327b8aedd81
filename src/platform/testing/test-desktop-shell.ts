import type { Provider } from '@angular/core';
import { DESKTOP_SHELL, type DesktopShell } from '../desktop';

/** Plays the desktop shell: records what the page sends, and sends it messages with `emit`. */
export class TestDesktopShell implements DesktopShell {
  readonly provider: Provider = { provide: DESKTOP_SHELL, useValue: () => this };
  readonly sent: { channel: string; args: unknown[] }[] = [];
  /** The answers to synchronous calls, by channel. */
  readonly answers = new Map<string, unknown>();
  readonly listeners = new Set<{ channel: string; listener: (payload: unknown) => void }>();

  emit(channel: string, payload?: unknown): void {
    for (const entry of [...this.listeners]) if (entry.channel === channel) entry.listener(payload);
  }

  listen(channel: string, listener: (payload: unknown) => void): () => void {
    const entry = { channel, listener };
    this.listeners.add(entry);
    return () => this.listeners.delete(entry);
  }

  send(channel: string, ...args: unknown[]): void {
    this.sent.push({ channel, args });
  }

  sendSync(channel: string, ...args: unknown[]): unknown {
    this.send(channel, ...args);
    return this.answers.get(channel);
  }
}
