/*
 * Covers the pieces that lists are built from: the texts of a group header, the finishes that a
 * price cell picks, and the timing of infinite scrolling. The first two set inputs and read the
 * result, while the last drives a stubbed observer and a fake clock.
 */
import { Component, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { render } from '#ui/testing';
import { CardPriceComponent } from '../prices';
import { menuBench } from '../testing/menu-bench';
import { CardGroupHeaderComponent } from './card-group-header-component';
import { CardListItemPricesComponent } from './card-list-item-prices-component';
import { InfiniteScrollComponent } from './infinite-scroll-component';

/**
 * Sets the inputs by name after the first render, so one helper serves components with different
 * inputs, and then draws again.
 */
function draw<T>(component: Type<T>, inputs: object) {
  const view = render(component);
  for (const [name, value] of Object.entries(inputs))
    view.fixture.componentRef.setInput(name, value);
  view.draw();
  return view;
}

// A quantity of 0 still makes a badge, and a mana value of 0 is shown too, since just null counts
// as absent. Lands are recognised in capitals as well, and show no mana value. That group has no
// description, so the header's own appears.
it.each([
  [{}, ['4', 'Elves', 'Own']],
  [{ label: 'Other', quantity: 0, prefix: 'cards', side: 'end' }, ['Other', 'Own', '0 cards']],
  [{ mode: 'type', showQuantity: false }, ['Elves', 'MV: 0', 'Own']],
  [{ mode: 'mana value', showQuantity: false }, ['Elves', 'Own']],
  [{ mode: 'type', group: { name: 'LANDS', cmc: 1 } }, ['LANDS', 'Given']],
])('a group header with %j shows %j', (inputs, shown) => {
  const group = { name: 'Elves', quantity: 4, cmc: 0, description: 'Own' };
  // The row's inputs come last, so a row can replace the whole group.
  const { texts } = draw(CardGroupHeaderComponent, { group, description: 'Given', ...inputs });
  expect(texts('span, .description').filter(Boolean)).toEqual(shown);
});

// The wide cell follows the order of `FINISHES`, not the card's. Without finishes it prices
// nothing, whereas the narrow one falls back to foil.
it.each([
  [['foil', 'nonfoil'], false, ['nonfoil', 'foil']],
  [['foil', 'nonfoil'], true, ['nonfoil']],
  [['etched'], true, ['etched']],
  [[], true, ['foil']],
  [[], false, []],
])('the price cell of %j, narrow %s, prices %j', async (finishes, narrow, priced) => {
  await menuBench();
  const { fixture } = draw(CardListItemPricesComponent, { card: { finishes }, narrow });
  const prices = fixture.debugElement.queryAll(By.directive(CardPriceComponent));
  expect(prices.map((price) => price.injector.get(CardPriceComponent).variation())).toEqual(priced);
});

describe('InfiniteScrollComponent', () => {
  @Component({
    imports: [InfiniteScrollComponent],
    template: `<qv-infinite-scroll (scrolled)="asked.push($event.target)"
      ><p slot="loading">Loading</p></qv-infinite-scroll
    >`,
  })
  class Host {
    readonly asked: InfiniteScrollComponent[] = [];
  }

  it('asks for one page at a time, after a pause, while its end is in view and it is enabled', () => {
    let report!: (entries: { isIntersecting: boolean }[]) => void;
    vi.useFakeTimers();
    // A plain function, since an arrow function can't be called with `new`. The object it returns
    // becomes the observer.
    vi.stubGlobal('IntersectionObserver', function (callback: typeof report) {
      report = callback;
      return { observe: vi.fn(), disconnect: vi.fn() };
    });
    onTestFinished(() => void vi.useRealTimers().unstubAllGlobals());
    const { host, texts } = render(Host);
    // The observer is created in an after-render hook, which must have run before `report` can be
    // called.
    TestBed.tick();
    const askedAfter = (ms: number, isIntersecting = true) => {
      report([{ isIntersecting }]);
      vi.advanceTimersByTime(ms);
      return host.asked.length;
    };

    // The first pause lasts 300 ms: nothing at 299, one request at 300, and no other while that
    // page is loading.
    expect([askedAfter(299), askedAfter(1), askedAfter(1000)]).toEqual([0, 1, 1]);
    expect(texts('p')).toEqual(['Loading']);
    const scroll = host.asked[0]!;
    scroll.complete();
    expect(texts('p')).toEqual([]);
    // The pause ends with the end out of view, so nothing is asked. Once it comes back into view,
    // the request follows at once.
    expect([askedAfter(300, false), askedAfter(0)]).toEqual([1, 2]);
    scroll.complete();
    // Disabled during the pause, so the check at its end asks for nothing.
    scroll.disabled = true;
    expect(askedAfter(1000)).toBe(2);
  });
});
