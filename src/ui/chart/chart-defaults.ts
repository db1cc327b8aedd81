import type { ChartSourceOptions } from './chart-options';

/** Spread into every dataset ahead of its own fields. */
export const CHART_DATASET_DEFAULTS = {};

/** A source's options replace these entry by entry: its `plugins` replace ours whole. */
export const CHART_DEFAULT_OPTIONS = {
  responsive: true,
  maintainAspectRatio: true,
  aspectRatio: 1.618,
  plugins: { labels: false, legend: { display: false }, tooltip: { enabled: false } },
} satisfies ChartSourceOptions;
