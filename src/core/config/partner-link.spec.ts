import { partnerLink } from './partner-link';

describe('partnerLink', () => {
  const track = (address: string) => partnerLink(address, 'go.test', 'https://go.test/c/1?u=');

  it('wraps an address once, however often it is applied', () => {
    const link = track('https://shop.test/a?b=1');
    expect(link).toBe('https://go.test/c/1?u=https%3A%2F%2Fshop.test%2Fa%3Fb%3D1');
    expect(track(link)).toBe(link);
  });

  it('leaves an empty address, and any address without a partnership, alone', () => {
    expect(track('')).toBe('');
    expect(partnerLink('https://shop.test/a', '', '')).toBe('https://shop.test/a');
  });
});
