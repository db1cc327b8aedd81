import { rotateLeft } from './rotate-left';

const PRIME_1 = 0x9e3779b1;
const PRIME_2 = 0x85ebca77;
const PRIME_3 = 0xc2b2ae3d;
const PRIME_4 = 0x27d4eb2f;
const PRIME_5 = 0x165667b1;
const STRIPE_BYTES = 16;

/** A running xxHash32 with seed 0 over the UTF-8 bytes of texts. It can be read at any point. */
export class XxHash32 {
  private readonly encoder = new TextEncoder();
  private readonly lanes = Int32Array.of(PRIME_1 + PRIME_2, PRIME_2, 0, -PRIME_1);
  /** The bytes that do not fill a stripe yet. */
  private readonly stripe = new DataView(new ArrayBuffer(STRIPE_BYTES));
  private length = 0;

  update(text: string): this {
    for (let index = 0; index < text.length; index++) {
      const code = text.charCodeAt(index);
      // Nearly all that is hashed is ASCII, for which calling the encoder costs more than hashing.
      if (code > 0x7f) {
        for (const byte of this.encoder.encode(text.slice(index))) this.addByte(byte);
        break;
      }
      this.addByte(code);
    }
    return this;
  }

  /** The hash of everything so far, as an unsigned number. */
  digest(): number {
    const { lanes, stripe, length } = this;
    let hash = length + (length < STRIPE_BYTES ? PRIME_5 : mergeLanes(lanes));
    const rest = length % STRIPE_BYTES;
    let at = 0;
    for (; at + 4 <= rest; at += 4) {
      const word = Math.imul(stripe.getInt32(at, true), PRIME_3);
      hash = Math.imul(rotateLeft(hash + word, 17), PRIME_4);
    }
    for (; at < rest; at++) {
      hash = Math.imul(rotateLeft(hash + Math.imul(stripe.getUint8(at), PRIME_5), 11), PRIME_1);
    }
    hash = Math.imul(hash ^ (hash >>> 15), PRIME_2);
    hash = Math.imul(hash ^ (hash >>> 13), PRIME_3);
    return (hash ^ (hash >>> 16)) >>> 0;
  }

  private addByte(byte: number): void {
    this.stripe.setUint8(this.length++ % STRIPE_BYTES, byte);
    if (this.length % STRIPE_BYTES !== 0) return;
    this.lanes.forEach((lane, index, lanes) => {
      const word = Math.imul(this.stripe.getInt32(index * 4, true), PRIME_2);
      lanes[index] = Math.imul(rotateLeft(lane + word, 13), PRIME_1);
    });
  }
}

const LANE_ROTATIONS = [1, 7, 12, 18];

function mergeLanes(lanes: Int32Array): number {
  return LANE_ROTATIONS.reduce((sum, bits, index) => sum + rotateLeft(lanes[index] ?? 0, bits), 0);
}
