import { rotateLeft } from './rotate-left';

const BLOCK_BYTES = 64;
/** Four rotations for each of the four rounds. */
const ROTATIONS = [7, 12, 17, 22, 5, 9, 14, 20, 4, 11, 16, 23, 6, 10, 15, 21];
const SINES = /* @__PURE__ */ Int32Array.from({ length: 64 }, (_, step) =>
  Math.floor(Math.abs(Math.sin(step + 1)) * 2 ** 32),
);

type State = [number, number, number, number];

/** The MD5 digest of a text's UTF-8 bytes in hexadecimal. It names things; it guards no secret. */
export function md5(text: string): string {
  const message = pad(new TextEncoder().encode(text));
  let state: State = [0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476];
  for (let offset = 0; offset < message.byteLength; offset += BLOCK_BYTES) {
    state = digestBlock(state, message, offset);
  }
  return state
    .flatMap((word) => [0, 8, 16, 24].map((shift) => (word >>> shift) & 0xff))
    .map((byte) => byte.toString(16).padStart(2, '0'))
    .join('');
}

/** Adds a set bit, zeros and the length in bits, up to a whole number of blocks. */
function pad(bytes: Uint8Array): DataView {
  const padded = new Uint8Array(Math.ceil((bytes.length + 9) / BLOCK_BYTES) * BLOCK_BYTES);
  padded.set(bytes);
  padded[bytes.length] = 0x80;
  const message = new DataView(padded.buffer);
  message.setBigUint64(padded.length - 8, BigInt(bytes.length * 8), true);
  return message;
}

function digestBlock(state: State, message: DataView, offset: number): State {
  let [a, b, c, d] = state;
  for (let step = 0; step < 64; step++) {
    const round = step >> 4;
    const word = message.getInt32(offset + 4 * (wordOf(round, step) % 16), true);
    const sum = a + mix(round, b, c, d) + word + (SINES[step] ?? 0);
    a = d;
    d = c;
    c = b;
    b = (b + rotateLeft(sum, ROTATIONS[round * 4 + (step % 4)] ?? 0)) | 0;
  }
  return [(state[0] + a) | 0, (state[1] + b) | 0, (state[2] + c) | 0, (state[3] + d) | 0];
}

function mix(round: number, b: number, c: number, d: number): number {
  if (round === 0) return (b & c) | (~b & d);
  if (round === 1) return (d & b) | (~d & c);
  return round === 2 ? b ^ c ^ d : c ^ (b | ~d);
}

function wordOf(round: number, step: number): number {
  if (round === 0) return step;
  if (round === 1) return 5 * step + 1;
  return round === 2 ? 3 * step + 5 : 7 * step;
}
