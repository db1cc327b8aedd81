/*
 * Tests sorting and filtering on plain rows, then renders the list in a host component to check
 * its signs, rounding, colour classes and disabled buttons.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTestCore } from '#core/testing';
import { render } from '#ui/testing';
import { filterMovers, type MoverRow, sortMovers } from './mover-rows';
import { PriceMotionListComponent } from './price-motion-list-component';

function row(
  name: string,
  difference: number,
  percent: number,
  more?: Partial<MoverRow>,
): MoverRow {
  return { id: name, oracle_id: name, name, current: 1, difference, percent, ...more };
}

/**
 * Ash and Birch move by the same size in opposite directions, which tests that ties keep their
 * order; Cedar beats both by 0.01.
 */
const ROWS = [
  row('Ash', 5, 29, { set_code: 'vsp', set_name: 'Vesper Rising' }),
  row('Birch', -5, -2.5, { flavor_name: 'Rising Tree' }),
  row('Cedar', 5.01, 29.5),
  row('Dew', 0, 0),
  row('Elm', -12, -40),
];

const idsOf = (rows: { id: string }[]) => rows.map(({ id }) => id).join(' ');

it('orders movers by the size of their move, and equal ones as they came', () => {
  expect(idsOf(sortMovers(ROWS, ''))).toBe('Elm Cedar Ash Birch Dew');
  expect(idsOf(sortMovers([row('Big', 9, 1), row('Steep', -1, -9)], 'percent'))).toBe('Steep Big');
});

it('filters by all words, in names and set alike', () => {
  expect(idsOf(filterMovers(ROWS, 'RISING'))).toBe('Ash Birch');
  // The words may come from different fields: vsp is the set code and ash the name.
  expect(idsOf(filterMovers(ROWS, 'vsp ash'))).toBe('Ash');
  // Most rows lack a flavour name or a set, and those gaps must not turn into searchable text.
  expect(filterMovers(ROWS, 'undefined')).toEqual([]);
});

@Component({
  imports: [PriceMotionListComponent],
  template: '<qv-price-motion-list limit="4" [movers]="movers" />',
})
class Host {
  readonly movers = ROWS.map((mover) => ({ ...mover, set_code: undefined }));
}

it('marks falls and rises, and offers no taps that nobody hears', () => {
  TestBed.configureTestingModule({ providers: [provideTestCore()] });
  const { texts } = render(Host);
  // The limit of 4 cuts off Elm, and Dew, with a difference of 0, gets no sign.
  expect(texts('button .change > span')).toEqual(['+', '-', '+', '']);
  // Halves round away from zero: -2.5 becomes -3% and 29.5 becomes 30%.
  expect(texts('button .percent')).toEqual(['29%', '-3%', '30%', '0%']);
  expect(texts('button:has(.change.q-gain):has(.percent.q-gain) .q-name')).toHaveLength(2);
  expect(texts('button:has(.q-loss) .q-name')).toEqual(['Birch']);
  // The host does not bind moverClicked, so all the buttons stay disabled.
  expect(texts('button:enabled')).toEqual([]);
});
