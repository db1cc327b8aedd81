/**
 * The shifts wrap a larger sum to 32 bits; the result is signed.
 */
export function rotateLeft(word: number, bits: number): number {
  return (word << bits) | (word >>> (32 - bits));
}
