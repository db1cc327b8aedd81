import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

const ROUND_TRIP_MS = 150;
const DOWN_BITS_PER_SECOND = 1_600_000;
const UP_BITS_PER_SECOND = 750_000;
const PACKET_BYTES = 1460;

/** One direction of the line, whose rate all connections share, packet by packet in turn. */
class Lane {
  isSlow = true;
  private freeAt = 0;

  constructor(private readonly bitsPerSecond: number) {}

  async relay(from: Socket, to: Socket): Promise<void> {
    let delivered = Promise.resolve();
    for await (const chunk of from as AsyncIterable<Buffer>) {
      for (let start = 0; start < chunk.length && !to.destroyed; start += PACKET_BYTES) {
        const packet = chunk.subarray(start, start + PACKET_BYTES);
        const sentAt = this.isSlow ? this.book(packet.length) : -Infinity;
        delivered = delivered
          .then(() => until(sentAt + ROUND_TRIP_MS / 2))
          .then(() => void to.write(packet));
        // Booking a little ahead keeps the line busy although timers are late.
        await until(sentAt - 20);
      }
    }
    await delivered;
    to.end();
  }

  private book(bytes: number): number {
    const duration = (bytes * 8 * 1000) / this.bitsPerSecond;
    return (this.freeAt = Math.max(this.freeAt, performance.now()) + duration);
  }
}

async function until(time: number): Promise<void> {
  const wait = time - performance.now();
  if (wait > 0) await new Promise((resolve) => setTimeout(resolve, wait));
}

export interface SlowLine {
  url: string;
  /** Switches it to full speed and back. */
  setSlow(isSlow: boolean): void;
  stop(): void;
}

/**
 * A TCP proxy that is as slow as a phone's line: 1.6 Mbit/s and 150 ms a round trip. The browser's
 * own throttling would spare the offline worker.
 */
export async function startSlowLine(serverUrl: string): Promise<SlowLine> {
  const { hostname, port } = new URL(serverUrl);
  const [up, down] = [new Lane(UP_BITS_PER_SECOND), new Lane(DOWN_BITS_PER_SECOND)];
  const proxy = createServer({ noDelay: true }, (browser) => {
    const server = connect({ host: hostname, port: Number(port), noDelay: true });
    const hangUp = () => [browser, server].forEach((socket) => socket.destroy());
    for (const socket of [browser, server]) socket.on('error', hangUp);
    // A new connection costs one round trip before its first request.
    until(performance.now() + ROUND_TRIP_MS)
      .then(() => Promise.all([up.relay(browser, server), down.relay(server, browser)]))
      .catch(hangUp);
  });
  await once(proxy.listen(0, '127.0.0.1'), 'listening');
  const url = `http://127.0.0.1:${(proxy.address() as AddressInfo).port}`;
  return {
    url,
    setSlow: (isSlow) => [up, down].forEach((lane) => (lane.isSlow = isSlow)),
    stop: () => void proxy.close(),
  };
}
