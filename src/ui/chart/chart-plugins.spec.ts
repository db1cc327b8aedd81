import { BasicPlatform, Chart, type ChartConfiguration, registerables } from 'chart.js';
import { ChartCenterTextPlugin } from './chart-center-text-plugin';
import { ChartLabelsPlugin } from './chart-labels-plugin';
import type { ChartKind, ChartLabelsOptions, ChartSourceOptions } from './chart-options';

/** Draws a real chart of 400 by 300 on a canvas that only notes the texts, 6 px a character. */
function draw(
  type: ChartKind,
  sets: number[][],
  labels: ChartLabelsOptions | false,
  more: ChartSourceOptions = {},
) {
  let written: { text: string; x: number; y: number }[] = [];
  const canvas = { width: 400, height: 300, getContext: () => context };
  const noting: Record<string | symbol, unknown> = {
    canvas,
    length: 0,
    measureText: (text: string) => ({ width: text.length * 6 }),
    // A chart clears its canvas before it draws, so only the texts of the last drawing remain.
    clearRect: () => (written = []),
    fillText: (text: string, x: number, y: number) => written.push({ text, x, y }),
  };
  // Any method not listed answers with a function that does nothing. As `translate` and `rotate`
  // are among them, positions are noted just as they were passed.
  const context: object = new Proxy(noting, {
    get: (known, name) => known[name] ?? (() => undefined),
  });

  Chart.register(...registerables);
  // Hidden scales and legend take no room, so the chart area can fill the whole canvas.
  const hidden = { display: false };
  const scales = type === 'polarArea' ? { r: hidden } : { x: hidden, y: hidden };
  const chart = new Chart(
    canvas as unknown as HTMLCanvasElement,
    {
      type,
      platform: BasicPlatform,
      data: {
        labels: sets[0]?.map((_, index) => `Label ${index}`),
        datasets: sets.map((data) => ({ data })),
      },
      options: {
        responsive: false,
        animation: false,
        scales,
        plugins: { legend: hidden, labels },
        ...more,
      },
      plugins: [ChartLabelsPlugin, ChartCenterTextPlugin],
    } as ChartConfiguration,
  );
  // Without animation the constructor has already drawn. The area is copied before the chart is
  // destroyed.
  const result = { written, texts: written.map(({ text }) => text), area: { ...chart.chartArea } };
  chart.destroy();
  return result;
}

describe('ChartLabelsPlugin', () => {
  // Bent text is painted character by character, so "200" would be noted as three texts. Straight
  // labels keep their lines whole.
  const straight = { arc: false };

  // In the first two cases the shares are 101 / 200 = 50.5% and 99 / 200 = 49.5%, which round to
  // 51 and 50. Trimming to a sum of 100 makes the second 49.
  it.each<[string, ChartKind, number[][], ChartLabelsOptions | false, string[]]>([
    ['trims percentages to 100', 'polarArea', [[101, 99]], straight, ['51%', '49%']],
    [
      'or not',
      'polarArea',
      [[101, 99]],
      { ...straight, showActualPercentages: true },
      ['51%', '50%'],
    ],
    [
      'gives slices their share',
      'pie',
      [[1, 2]],
      { ...straight, precision: 1 },
      ['33.3%', '66.7%'],
    ],
    [
      'gives bars their share at their index',
      'bar',
      [
        [1, 5],
        [3, 5],
      ],
      {},
      ['25%', '50%', '75%', '50%'],
    ],
    [
      'leaves out 0 and small values',
      'bar',
      [[0, 1, 1.5, 2]],
      { render: 'value', minValue: 2 },
      ['2'],
    ],
    [
      'leaves out empty slices',
      'pie',
      [[0, 1]],
      { ...straight, render: 'label', showZero: false },
      ['Label 1'],
    ],
    [
      'calls a function',
      'pie',
      [[7]],
      { ...straight, render: ({ label, value }) => `${label}\n${value}` },
      ['Label 0', '7'],
    ],
    [
      'drops an outside label that touches another',
      'doughnut',
      [[1, 1, 200]],
      { ...straight, render: 'label', position: 'outside', overlap: false },
      ['Label 0', 'Label 2'],
    ],
    [
      'drops an inside label without room',
      'pie',
      [[1, 200]],
      { ...straight, render: 'label', overlap: false },
      ['Label 1'],
    ],
    [
      'bends a label that fits, by characters',
      'doughnut',
      [[1, 200]],
      { render: 'value', overlap: false },
      ['2', '0', '0'],
    ],
    ['stays off when asked to', 'pie', [[1]], false, []],
    ['leaves lines alone', 'line', [[1]], { render: 'value' }, []],
  ])('%s', (_, type, sets, options, texts) => {
    expect(draw(type, sets, options).texts).toEqual(texts);
  });

  it('makes room for outside labels', () => {
    // Both ends of the 300 px lose the same margin: 300 - 17 = 283.
    expect(draw('doughnut', [[1]], { position: 'outside' }).area).toMatchObject({
      top: 17,
      bottom: 283,
    });
  });
});

describe('ChartCenterTextPlugin', () => {
  it('writes the subtext 15 px below the text, both moved by their offsets', () => {
    const centerText = {
      display: true,
      text: 'Cards',
      subtext: '72',
      textOffsetY: (chart: Chart) => chart.height / 10,
      subtextOffsetX: 5,
    };
    // "Cards" is 30 px wide, so x is 0.36 * (400 - 30), rounded to 133, and y is 150 + 30 = 180.
    // "72" is 12 px wide: 0.36 * 388 rounds to 140, and the offset of 5 makes 145. Its y is 150 +
    // 15 + 30 = 195, since it follows the text's offset.
    expect(draw('doughnut', [[1]], false, { centerText }).written).toEqual([
      { text: 'Cards', x: 133, y: 180 },
      { text: '72', x: 145, y: 195 },
    ]);
  });
});
