/*
 * Checks the chart data built from type counts, and that a caller's options do not alter the
 * shared defaults.
 */
import { firstValueFrom, of } from 'rxjs';
import { CardTypesChartSource } from './card-types-chart-source';

// 2.004 is rounded to 2, and the type without a name is left out. Counts that are all zero keep
// their labels but give no dataset.
it.each([
  [{ Land: 2.004, '': 9, Creature: 12 }, ['Creature', 'Land'], [[12, 2]]],
  [{ Land: 0 }, ['Land'], []],
])('charts the types %j', async (types, labels, values) => {
  const data = await firstValueFrom(new CardTypesChartSource(of(types)).getData());
  expect([data.labels, data.datasets.map((set) => set.data)]).toEqual([labels, values]);
});

it("lays a caller's options over a copy of the defaults", async () => {
  const legendOf = async (options = {}) =>
    (await firstValueFrom(new CardTypesChartSource(of({}), options).getOptions())).plugins?.legend;
  expect(await legendOf({ plugins: { legend: { display: false } } })).toMatchObject({
    display: false,
    position: 'right',
  });
  // Runs after the call that hid the legend, so it would fail if the merge wrote into the
  // defaults.
  expect(await legendOf()).toMatchObject({ display: true });
});
