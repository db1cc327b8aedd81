/*
 * Checks the geometry as a pure function, then renders a small page with a grid and one visual
 * template. The page brings a container of fixed size, and fake timers replace the clock, so
 * neither real layout nor waiting decides a result.
 */
import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { CardLike } from '#cards/core';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { render } from '#ui/testing';
import { CardBlockComponent } from '../tile';
import { CardGridModule } from './card-grid-component';
import { gridDimensions } from './grid-dimensions';

describe('gridDimensions', () => {
  const room = { width: 1000, columns: 4, detailColumns: 2, spacing: 10 };
  const options = { heightAdjust: { visual: 32, compact: 2 } };

  // With 1000 px, 4 columns and a spacing of 10, a tile is 1000 / 4 - (10 + 10 / 2) = 235 wide.
  // Narrow subtracts the panel's columns but keeps at least 2, hence 2 for 3 - 2, and 5 for 8 - 3.
  // Compact rows need no room: 32 + 2 = 34.
  it.each([
    ['visual', room, false, [4, 235, 363]],
    ['visual', room, true, [2, 485, 716]],
    ['visual', { ...room, columns: 3 }, true, [2, 485, 716]],
    ['visual', { ...room, columns: 8, detailColumns: 3 }, true, [5, 188, 297]],
    ['compact', null, false, [2, 0, 34]],
  ])('lays out %s in %j, narrow: %s', (mode, room, narrow, expected) => {
    const { columns, width, height } = gridDimensions(mode, options, room, narrow);
    expect([columns, width, height]).toEqual(expected);
  });
});

@Component({
  imports: [CardGridModule, CardBlockComponent],
  template: `
    <qv-card-grid
      [cards]="cards()"
      [displayMode]="mode()"
      [narrow]="false"
      [scrollContainer]="container"
      [trackByFn]="byPlace"
    >
      <ng-template let-card [visualTemplate]="cards()">
        <qv-card-block
          showControls
          [card]="card"
          [quantity]="2"
          [debounceQuantityChanges]="500"
          (quantityChanged)="changes.push([card.refId, $event])"
        />
      </ng-template>
    </qv-card-grid>
  `,
})
class Page {
  readonly cards = input<CardLike[]>([{ id: 'a', refId: 'first' }]);
  readonly mode = input<string | null>('visual');
  readonly changes: unknown[] = [];
  /**
   * Tracking by index keeps the item's view when another card takes its place, so the block sees
   * its card change instead of being destroyed.
   */
  readonly byPlace = (index: number) => index;
  /**
   * The grid doesn't measure a container without a width, and a detached element has none of its
   * own.
   */
  readonly container = Object.defineProperties(document.createElement('div'), {
    clientWidth: { value: 1000 },
    clientHeight: { value: 800 },
  });
}

describe('CardGridComponent', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: [provideTestCore(), provideTestPlatform()] });
  });
  afterEach(() => vi.useRealTimers());

  // Both entries share the id `a`, so `refId` alone tells whose presses were sent.
  it.each([
    ['is gone', []],
    ['gives its place to another', [{ id: 'a', refId: 'second' }]],
  ])('sends gathered presses for their own entry when that %s', (_name, cards) => {
    const { host, all, set } = render(Page);
    all('.bar button')[1]!.click();
    all('.bar button')[1]!.click();
    set({ cards });
    expect(host.changes).toEqual([['first', 2]]);
    // Running out the 500 ms shows that the early send left no second one behind.
    vi.advanceTimersByTime(500);
    expect(host.changes).toHaveLength(1);
  });

  // Null becomes `list`, a known mode for which this page has no template. An unknown mode draws
  // an empty item.
  it.each([
    [null, 'Display mode [list] not supported.'],
    ['stacks', ''],
  ])('has no template for the mode %s', (mode, text) => {
    expect(render(Page, { mode }).texts('.item')).toEqual([text]);
  });
});
