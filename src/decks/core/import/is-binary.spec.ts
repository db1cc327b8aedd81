/*
 * Checks both verdicts of the control character share.
 */
import { decodeText } from '#util';
import { isBinary } from './is-binary';

describe('isBinary', () => {
  it('tells bytes from a list with tabs, line ends and a stray control character', () => {
    // Products wrap modulo 256, so index 2 gives 46; the odd factor repeats no byte.
    const bytes = Uint8Array.from({ length: 200 }, (_, index) => index * 151);
    expect(isBinary(decodeText(bytes))).toBe(true);
    expect(isBinary('4\tShock\r\n'.repeat(20) + '\x1a')).toBe(false);
  });
});
