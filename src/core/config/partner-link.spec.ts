/*
 * Checks that partnerLink encodes a URL behind the tracking prefix, and otherwise returns its
 * input.
 */
import { partnerLink } from './partner-link';

describe('partnerLink', () => {
  const track = (url: string) => partnerLink(url, 'go.test', 'https://go.test/c/1?u=');

  it('wraps a URL once, however often it is applied', () => {
    const link = track('https://shop.test/a?b=1');
    expect(link).toBe('https://go.test/c/1?u=https%3A%2F%2Fshop.test%2Fa%3Fb%3D1');
    // The link already contains the tracking host "go.test", so it is not encoded a second time.
    expect(track(link)).toBe(link);
  });

  it('leaves an empty URL, and any URL without a partnership, alone', () => {
    expect(track('')).toBe('');
    expect(partnerLink('https://shop.test/a', '', '')).toBe('https://shop.test/a');
  });
});
