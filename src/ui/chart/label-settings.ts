import type { Chart, ChartConfiguration } from 'chart.js';
import type { ChartLabelsOptions, ChartSourceOptions } from './chart-options';

export type LabelSettings = Required<Omit<ChartLabelsOptions, 'font'>> & {
  font: Required<NonNullable<ChartLabelsOptions['font']>>;
};

const LABELLED_TYPES = ['pie', 'doughnut', 'polarArea', 'bar'];

const DEFAULTS: Omit<LabelSettings, 'font'> = {
  render: 'percentage',
  position: 'default',
  arc: true,
  overlap: true,
  showZero: true,
  minValue: 0,
  precision: 0,
  showActualPercentages: false,
  textMargin: 2,
  outsidePadding: 2,
  images: [],
  textShadow: false,
  shadowOffsetX: 3,
  shadowOffsetY: 3,
  shadowColor: 'rgba(0,0,0,0.3)',
  shadowBlur: 6,
};

export const typeOf = (chart: Chart): string => (chart.config as ChartConfiguration).type;

/** How a chart is to be labelled; nothing when it has no labels. */
export function labelSettings(chart: Chart): LabelSettings | undefined {
  // The configuration, since `chart.options` would call our functions in its own way.
  const options = (chart.config.options ?? {}) as ChartSourceOptions;
  const own = options.plugins?.labels;
  if (!own || !LABELLED_TYPES.includes(typeOf(chart))) return undefined;

  const font = {
    size: options.font?.size ?? 10,
    color: String(options.borderColor ?? chart.options.color),
    style: options.font?.style ?? 'normal',
    family: chart.options.font?.family ?? 'sans-serif',
    ...own.font,
  };
  const settings = { ...DEFAULTS, ...options, ...own, font };
  if (typeOf(chart) !== 'bar') return settings;

  // A segment of a stacked bar that is too thin for a figure on its border gets none.
  const minValue = settings.minValue || (settings.position === 'border' ? 2 : 0);
  return { ...settings, arc: false, overlap: true, minValue };
}
