import { InjectionToken } from '@angular/core';
import { Environment } from '#core';

/** Opens the web socket of the live channel. */
export const OPEN_LIVE_SOCKET = new InjectionToken<() => WebSocket>('OPEN_LIVE_SOCKET', {
  factory: () => () => new WebSocket(Environment.WEBSOCKET_URL),
});

/**
 * The socket as resclient gets it. On its own the library never settles a request whose socket
 * dropped, nor a connection attempt that ended in the handshake.
 *
 * The open requests fail first, and the library hears of the end a task later: its clean-up of a
 * failed subscription miscounts if it runs after the clean-up of the connection.
 */
export class LiveSocket {
  onopen?: (event: Event) => void;
  onmessage?: (event: MessageEvent) => void;
  onerror?: (event: Event) => void;
  onclose?: ((event: Event) => void) | null;

  private ended = false;

  constructor(
    private readonly socket: WebSocket,
    private readonly failRequests: () => void,
  ) {
    socket.onopen = (event) => this.onopen?.(event);
    socket.onmessage = (event) => this.ended || this.onmessage?.(event);
    socket.onerror = socket.onclose = (event: Event) => this.end(event);
  }

  send(text: string): void {
    if (this.ended) this.failRequests();
    else this.socket.send(text);
  }

  close(): void {
    this.socket.close();
  }

  private end(event: Event): void {
    if (this.ended) return;
    this.ended = true;
    this.failRequests();
    setTimeout(() => {
      this.onerror?.(event);
      this.onclose?.(event);
    });
  }
}
