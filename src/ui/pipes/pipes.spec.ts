/*
 * Checks what the pipes return, mostly without a template: a table calls transform on plain
 * instances and compares the results. The elapsed pipe runs in a rendered host under a faked clock
 * instead, because its text has to change as time passes.
 */
import { Component, signal } from '@angular/core';
import { render } from '../testing';
import * as pipes from '.';

describe('display transforms', () => {
  const fixed = new pipes.FixedPipe();
  // The sizes are out of order so that sorting shows. The last id is also a name that plain
  // objects inherit: the lookup { a: true, b: false } must not match it, which isMarked ensures by
  // asking for own fields only.
  const cards = [
    { id: 'a', set: { size: 1 } },
    { id: 'b', set: { size: 9 } },
    { id: 'constructor', set: { size: 5 } },
  ];
  // The trackByProperty row compares this instance with a second one: both must hand out the same
  // function for "id", since the cache belongs to the module.
  const track = new pipes.TrackByPropertyPipe();

  // In the fixed row 1.1 reads 1.10, because its distance from 1 is 0.10000000000000009 in
  // floating point: that needs 17 decimals, which the precision of 2 caps, while 1.5 needs just
  // one.
  it.each<[string, () => unknown, unknown]>([
    [
      'fixed',
      () => [
        fixed.transform(1.1, { auto: true }),
        fixed.transform(1.5, { auto: true }),
        fixed.transform(3, { required: true }),
        fixed.transform('3'),
        fixed.transform(3, { auto: true, required: true }),
      ],
      ['1.10', '1.5', '3.00', '3', '3.0'],
    ],
    [
      'day',
      () => [
        new pipes.DayPipe().transform('2024-03-09'),
        new pipes.DayPipe().transform('2024-03-09T23:30:00-02:00', 'yyyy-MM-dd'),
        new pipes.DayPipe().transform('soon'),
      ],
      ['Sat, Mar 09 2024', '2024-03-10', ''],
    ],
    [
      'rounded',
      () => [1234.567, 2, -0.001, NaN].map((n) => new pipes.RoundedPipe().transform(n, 2)),
      ['1,234.57', '2', '0', ''],
    ],
    [
      'titlecase',
      () => new pipes.TitleCasePipe().transform("urza's (ÆTHER) 2nd éclair"),
      "Urza's (Æther) 2nd Éclair",
    ],
    [
      'markdown',
      () => new pipes.MarkdownPipe().transform('<i>\na\n` mv<=2 `'),
      '&lt;i&gt;<br><br>a\n<code class="markdown">mv&lt;=2</code>',
    ],
    [
      'monospace',
      () => new pipes.MonospacePipe().transform('< ', { class: 'm' }),
      '<span class="m"><span class="m__item">&lt;</span><span class="m__item"></span></span>',
    ],
    [
      'hex2rgb',
      () => ['#fff', 'FF8000', '#ffff'].map((hex) => new pipes.Hex2rgbPipe().transform(hex)),
      ['255, 255, 255', '255, 128, 0', null],
    ],
    [
      'titleify',
      () => new pipes.TitleifyPipe().transform("hybridToken_of-Urza's", { splitCamelCase: true }),
      "hybrid token of urza's",
    ],
    [
      'isLastInColumn',
      () =>
        [...Array(7).keys()].filter((at, _, all) =>
          new pipes.IsLastInColumnPipe().transform(all, at, 3),
        ),
      [2, 5, 6],
    ],
    [
      'truncate',
      () => ['abc', 'abcd'].map((text) => new pipes.TruncatePipe().transform(text, ['3'])),
      ['abc', 'abc...'],
    ],
    [
      'unlimited',
      () => [1234.5, 999999].map((n) => new pipes.UnlimitedPipe().transform(n)),
      ['1,234.5', 'Unlimited'],
    ],
    [
      'includes',
      () =>
        [
          ['li', 'ng'],
          ['li', 'x'],
        ].map((probe) => new pipes.IncludesPipe().transform('lightning', probe)),
      [true, false],
    ],
    [
      'filterRecords by record',
      () => new pipes.FilterRecordsPipe().transform(cards, { a: true, b: false }, 'id'),
      [cards[0]],
    ],
    [
      'filterRecords by list',
      () => new pipes.FilterRecordsPipe().transform(cards, [{ id: 'b' }], 'id'),
      [cards[1]],
    ],
    [
      'sortByProperty',
      () => new pipes.SortByPropertyPipe().transform(cards, 'set.size').map(({ set }) => set.size),
      [9, 5, 1],
    ],
    [
      'trackByProperty',
      () => [
        track.transform(['set.size', 'id'])(0, cards[1]),
        track.transform('id') === new pipes.TrackByPropertyPipe().transform('id'),
      ],
      ['9b', true],
    ],
    [
      'trackByPropertyArray',
      () => new pipes.TrackByPropertyArrayPipe().transform('set.size')(0, cards),
      '1,9,5',
    ],
  ])('%s', (_name, run, expected) => expect(run()).toEqual(expected));
});

describe('elapsed', () => {
  @Component({
    imports: [pipes.ElapsedPipe],
    template: '{{ date() | elapsed: { cutoff: cutoff() } }}',
  })
  class Host {
    readonly date = signal<number | string>(Date.now());
    readonly cutoff = signal(false);
  }
  // The clock is faked before Host is created, so that its first date and the dates set later come
  // from one clock, which stands still until a test advances it.
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  // Pairs such as 44 and 46 lie on both sides of a change of wording; 91 seconds already reads as
  // 2 minutes, since 91 / 60 rounds to 2.
  it.each([
    [44, 'a few seconds ago'],
    [46, 'a minute ago'],
    [91, '2 minutes ago'],
    [50 * 60, 'an hour ago'],
    [7200, '2 hours ago'],
    [30 * 3600, 'a day ago'],
    [2 * 86400, '2 days ago'],
    [40 * 86400, 'a month ago'],
    [100 * 86400, '3 months ago'],
    [400 * 86400, 'a year ago'],
    [600 * 86400, '2 years ago'],
  ])('reads %i seconds as "%s"', (seconds, text) => {
    const { host, root, draw } = render(Host);
    host.date.set(Date.now() - seconds * 1000);
    draw();
    expect(root.textContent).toBe(text);
  });

  it('keeps itself current, and writes out what is older than the cutoff', async () => {
    const { host, root, draw } = render(Host);
    // No draw follows the 50 seconds, so the new text shows that the view was refreshed without
    // the test's help.
    await vi.advanceTimersByTimeAsync(50_000);
    expect(root.textContent).toBe('a minute ago');
    // JavaScript reads a date and time without an offset as local time, so the expected weekday
    // doesn't depend on the time zone.
    host.date.set('2020-03-04T12:00:00');
    host.cutoff.set(true);
    draw();
    expect(root.textContent).toBe('Wed, Mar 04 2020');
  });
});
