/*
 * Labels the slices and bars of a chart through two Chart.js hooks. Before the datasets are laid
 * out, the first takes height from the chart area for outside labels. After they are drawn, the
 * second visits each visible element, works out its percentage, label and colour, and lets a
 * `LabelPainter` place it. Painter and percentages are made afresh for each drawing; only the
 * images last longer, held per chart.
 */
import type { ArcElement, BarElement, Chart, ChartDataset, Plugin } from 'chart.js';
import type { ChartLabelContext, ChartLabelImage, ChartSourceOptions } from './chart-options';
import { type Label, LabelPainter } from './label-painter';
import { type LabelSettings, labelSettings, typeOf } from './label-settings';
import { roundPercentages } from './round-percentages';

const loadedImages = new WeakMap<Chart, Map<string, HTMLImageElement>>();

/**
 * A gap in the data counts as 0, so it cannot turn a total into NaN.
 */
const valueAt = (dataset: ChartDataset, index: number) => Number(dataset.data[index]) || 0;

function sharesOf(values: number[]): number[] {
  const total = values.reduce((sum, value) => sum + value, 0);
  return values.map((value) => value / total);
}

/** Gives the percentage of a slice in its ring, or of a bar among the bars at its index. */
function percentages(
  chart: Chart,
  settings: LabelSettings,
): (set: number, index: number) => number {
  const { datasets } = chart.data;
  const round = (shares: number[]) =>
    roundPercentages(shares, settings.precision, !settings.showActualPercentages);

  if (typeOf(chart) === 'bar') {
    // Each index is worked out at its first label and then kept. Datasets 1, 5 and 3, 5 give 25%
    // and 75% at index 0, and 50% each at index 1.
    const columns: number[][] = [];
    return (set, index) =>
      (columns[index] ??= round(sharesOf(datasets.map((dataset) => valueAt(dataset, index)))))[
        set
      ] ?? 0;
  }

  // A slice's angle is in radians, the option in degrees: in a half ring of 180, a slice of π/2 is
  // 90 / 180 = 50%. Polar slices differ in radius and not in angle, so they are measured by value.
  const { circumference = 360 } = chart.config.options as ChartSourceOptions;
  const rings = datasets.map((dataset, set) => {
    const slices = chart.getDatasetMeta(set).data as ArcElement[];
    return round(
      typeOf(chart) === 'polarArea'
        ? sharesOf(slices.map((_, index) => valueAt(dataset, index)))
        : slices.map((slice) => (slice.circumference * 180) / Math.PI / circumference),
    );
  });
  return (set, index) => rings[set]?.[index] ?? 0;
}

/** An image that is still loading draws nothing, so the chart is drawn again when it has come. */
function imageOf(chart: Chart, { src, width, height }: ChartLabelImage): Label {
  const images = loadedImages.get(chart) ?? new Map<string, HTMLImageElement>();
  loadedImages.set(chart, images);
  let image = images.get(src);
  if (!image) {
    // Destroying a chart takes its `ctx` away, so an image that arrives late draws nothing.
    image = Object.assign(new Image(), { src, onload: () => chart.ctx && chart.draw() });
    images.set(src, image);
  }
  // The natural width is 0 until the image has loaded. The size set here is the one the painter
  // measures and draws with.
  return image.naturalWidth ? Object.assign(image, { width, height }) : '';
}

/** The empty text where nothing is to be drawn. */
function labelOf(
  chart: Chart,
  { render, images, minValue }: LabelSettings,
  context: ChartLabelContext,
): Label {
  const { value, label, percentage, index } = context;
  const result =
    typeof render === 'function'
      ? render(context)
      : { value, label, image: images[index], percentage: `${percentage}%` }[render];
  if (result && typeof result === 'object') return imageOf(chart, result);

  const text = String(result ?? '');
  // With a `minValue` of 2, "1.5" goes and "2" stays; text that doesn't start with a number counts
  // as 0 and goes too. A bare "0" is dropped in any case, but "0%" is not.
  return text === '0' || (minValue && (parseFloat(text) || 0) < minValue) ? '' : text;
}

function colorOf(
  { font: { color } }: LabelSettings,
  context: ChartLabelContext,
): string | undefined {
  if (typeof color === 'string') return color;
  // A list shorter than the data gives undefined, and the caller then takes the chart's own text
  // colour.
  if (typeof color !== 'function') return color[context.index];
  const fill = context.dataset.backgroundColor;
  return color({ ...context, backgroundColor: Array.isArray(fill) ? fill[context.index] : fill });
}

function isEmptySlice(chart: Chart, slice: ArcElement): boolean {
  return (typeOf(chart) === 'polarArea' ? slice.outerRadius : slice.circumference) === 0;
}

/** Writes a label on each slice or bar of a chart whose options have `plugins.labels`. */
export const ChartLabelsPlugin: Plugin = {
  id: 'labels',

  beforeDatasetsUpdate(chart: Chart) {
    const settings = labelSettings(chart);
    if (settings?.position !== 'outside') return;
    // A font size of 12 and a padding of 4 take 1.5 * 12 + 4 = 22 px from the top and as much from
    // the bottom.
    const margin = 1.5 * settings.font.size + settings.outsidePadding;
    const area = chart.chartArea;
    area.top += margin;
    area.bottom -= margin;
    // The area stores its height beside its edges, so moving the edges alone would leave it stale.
    area.height = area.bottom - area.top;
  },

  afterDatasetsDraw(chart: Chart) {
    const settings = labelSettings(chart);
    if (!settings) return;
    const { ctx } = chart;
    const { font } = settings;
    const bars = typeOf(chart) === 'bar';
    // A new painter has no outside labels on record, so those of the last drawing cannot crowd out
    // these.
    const painter = new LabelPainter(ctx, settings);
    const percentageAt = percentages(chart, settings);

    chart.data.datasets.forEach((dataset, set) => {
      if (!chart.isDatasetVisible(set)) return;
      chart.getDatasetMeta(set).data.forEach((element, index) => {
        if (!chart.getDataVisibility(index)) return;
        if (!bars && !settings.showZero && isEmptySlice(chart, element as ArcElement)) return;

        const context = {
          label: String(chart.data.labels?.[index] ?? ''),
          value: valueAt(dataset, index),
          percentage: percentageAt(set, index),
          dataset,
          index,
        };
        const label = labelOf(chart, settings, context);
        if (!label) return;

        // The painter leaves its shadow and its moved origin on the context; without save and
        // restore they would carry over to the next label.
        ctx.save();
        ctx.font = `${font.style} ${font.size}px ${font.family}`;
        ctx.fillStyle = colorOf(settings, context) ?? String(chart.options.color);
        if (bars) painter.onBar(element as BarElement, label);
        else painter.onSlice(element as ArcElement, label);
        ctx.restore();
      });
    });
  },
};
