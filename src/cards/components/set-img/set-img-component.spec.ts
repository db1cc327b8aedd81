import { render } from '#ui/testing';
import { readShapes } from './read-shapes';
import { SetImgComponent } from './set-img-component';
import { setImgUrl } from './set-img-url-pipe';

const svg = (content: string, attributes = '') =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9" ${attributes}>${content}</svg>`;

describe('set symbols', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  /** Every image is one path whose data is its URL. */
  const serve = (status: (url: string) => number = () => 200) =>
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (url) => {
      const code = status(String(url));
      return {
        ok: code === 200,
        status: code,
        text: async () => svg(`<path d="${url}"/>`),
      } as Response;
    });

  it('makes URLs of codes, cards and sets, which no code can leave', () => {
    const values = ['DOM ', { set_code: 'dom' }, { code: 'dom' }, '../a?b', '', null];
    expect(values.map((value) => setImgUrl(value)?.replace(/.*\/images\/sets\//, ''))).toEqual([
      'dom.svg',
      'dom.svg',
      'dom.svg',
      '..%2Fa%3Fb.svg',
      '',
      undefined,
    ]);
  });

  it('lets nothing but outlines into the page', () => {
    const hostile = svg(
      `<script>alert(1)</script><style>*{color:red}</style><foreignObject><p/></foreignObject>
       <a href="javascript:alert(1)"><rect/></a><image href="//x"/><use href="//x#a"/>
       <g onclick="alert(1)"><path d="M0 0" style="fill:red"><set attributeName="onload"/></path></g>`,
      'onload="alert(1)"',
    );
    // The `rect` is lost with the `a` around it, because a refused element is dropped with its
    // whole subtree.
    expect(readShapes(hostile).outerHTML).toBe(
      '<svg viewBox="0 0 9 9" width="100%" height="100%" fill="none"><g><path d="M0 0"></path></g></svg>',
    );
    expect(() => readShapes('<html><body/></html>')).toThrow();
  });

  it('asks once for the symbol of sixty rows', async () => {
    const fetch = serve();
    const rows = Array.from({ length: 60 }, () =>
      render(SetImgComponent, { code: 'dom', rarity: 'M' }),
    );
    await vi.advanceTimersByTimeAsync(0);
    expect(fetch).toHaveBeenCalledOnce();
    // The rows share one cached promise, but each gets its own clone; a single shared node would
    // end up in the last row alone.
    expect(rows.every(({ all }) => all('.mythic[title="dom (M)"] path').length === 1)).toBe(true);
  });

  // A 404 stays cached as a rejected promise, so the second row asks nothing; a 503 is removed
  // from the cache, so the second row asks again.
  it.each([
    [404, 1],
    [503, 2],
  ])(
    'shows the generic symbol after a %i, and asks %i times for two rows',
    async (status, times) => {
      const fetch = serve((url) => (url.includes('dom') ? status : 200));
      // Neither value is a known rarity or first letter, so both give the class `na`.
      for (const rarity of ['Bonus', 'na']) {
        const { set, all } = render(SetImgComponent, { code: 'dom', rarity });
        await vi.advanceTimersByTimeAsync(0);
        set();
        await vi.advanceTimersByTimeAsync(0);
        expect(all('.na path')[0]?.getAttribute('d')).toContain('mtg-set-symbol');
      }
      expect(fetch.mock.calls.filter(([url]) => String(url).includes('dom'))).toHaveLength(times);
    },
  );
});
