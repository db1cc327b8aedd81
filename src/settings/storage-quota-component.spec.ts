/*
 * Checks the line that the quota component renders, in both units and for figures it must refuse.
 */
import { render } from '#ui/testing';
import { StorageQuotaComponent } from './storage-quota-component';

const GIB = 1024 ** 3;
const NONE = 'Storage status and quota information NOT available.';

describe('StorageQuotaComponent', () => {
  // For -1 of -1 the remainder is 0, so only the check of the total refuses it. 2 of 1 GiB fails
  // on its negative remainder.
  it.each([
    ['GB', 16 * GIB, 64 * GIB, '25.00% (16.00 GB) used / 64.00 GB (48.00 GB remain)'],
    ['MB', GIB, GIB, '100.00% (1024.00 MB) used / 1024.00 MB (0.00 MB remain)'],
    ['GB', 0, 0, NONE],
    ['GB', -1, -1, NONE],
    ['GB', 2 * GIB, GIB, NONE],
  ])('in %s, %d of %d bytes read "%s"', (unit, bytesUsed, bytesTotal, line) => {
    const percentUsed = (bytesUsed / bytesTotal) * 100;
    const status = { percentUsed, bytesUsed, bytesTotal, bytesRemain: bytesTotal - bytesUsed };
    expect(render(StorageQuotaComponent, { unit, status }).root.textContent.trim()).toBe(line);
  });
});
