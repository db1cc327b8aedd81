/*
 * Keeps one canvas in a shadow root and draws on it with Chart.js. Each `draw` reads the theme's
 * variables from the host, writes them into the library's defaults and the configuration, and then
 * updates the living chart or builds another. The type and aspect ratio remembered from the last
 * build decide which. `clear` destroys the chart and detaches the canvas, which the next `draw`
 * uses again.
 */
import {
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  type ChartComponentLike,
  type ChartConfiguration,
  DoughnutController,
  Filler,
  Legend,
  LinearScale,
  LineController,
  LineElement,
  PieController,
  PointElement,
  PolarAreaController,
  RadialLinearScale,
  Tooltip,
} from 'chart.js';
import { ChartCenterTextPlugin } from './chart-center-text-plugin';
import { ChartLabelsPlugin } from './chart-labels-plugin';
import type { ChartKind, ChartSourceData, ChartSourceOptions } from './chart-options';
import { withThemeColors } from './with-theme-colors';

export interface ChartDrawing {
  type: ChartKind;
  data: ChartSourceData;
  options: ChartSourceOptions;
  components: readonly ChartComponentLike[];
}

/**
 * Changes the defaults that all charts on the page share, so it has to run before a chart is built
 * or updated.
 */
function dressInTheme(read: (variable: string) => string): void {
  const { defaults } = Chart;
  defaults.color = read('--q-text-2');
  defaults.borderColor = read('--q-line');
  defaults.font.family = read('--q-font-ui');
  defaults.elements.arc.borderColor = read('--q-page');
  Object.assign(defaults.plugins.tooltip, {
    backgroundColor: read('--q-name'),
    titleColor: read('--q-page'),
    bodyColor: read('--q-page'),
    cornerRadius: 9,
    padding: 9,
    boxPadding: 4,
  });
}

/** The numbers in words, for those who cannot see the canvas. */
function describe({ labels = [], datasets }: ChartSourceData): string {
  // Labels "Win" and "Loss" with a dataset "Games" of 3 and null read "Games: Win 3, Loss 0".
  const sentences = datasets.map(({ label, data }) => {
    const values = data.map((value, index) => `${labels[index] ?? ''} ${value ?? 0}`.trim());
    return `${label || 'Chart'}: ${values.join(', ')}`;
  });
  return sentences.join('. ');
}

/** A canvas with a chart on it. This file brings the chart library, so load it only on demand. */
export class ChartCanvas {
  readonly canvas = document.createElement('canvas');
  chart?: Chart;
  private shape = '';

  constructor(private readonly root: ShadowRoot) {
    // Chart.js can only draw with controllers, elements and scales that have been registered.
    Chart.register(
      BarController,
      DoughnutController,
      LineController,
      PieController,
      PolarAreaController,
    );
    Chart.register(ArcElement, BarElement, LineElement, PointElement);
    Chart.register(CategoryScale, LinearScale, RadialLinearScale, Filler, Legend, Tooltip);
    this.canvas.role = 'img';
  }

  /** Updates the chart in place, unless its type or its aspect ratio has changed. */
  draw({ type, data, options, components }: ChartDrawing): void {
    const style = getComputedStyle(this.root.host);
    const read = (variable: string) => style.getPropertyValue(variable).trim();
    Chart.register(...components);
    dressInTheme(read);
    const config = withThemeColors({ type, data, options }, read) as ChartConfiguration;
    this.canvas.ariaLabel = describe(data);

    const shape = `${type} ${options.aspectRatio}`;
    if (this.chart && shape === this.shape) {
      Object.assign(this.chart, { data: config.data, options: config.options }).update();
      return;
    }
    // The library refuses a canvas that another living chart still uses, so the old chart goes
    // first.
    this.clear();
    this.shape = shape;
    // A responsive chart measures its container, so the canvas must be in place before the chart
    // is built.
    this.root.append(this.canvas);
    this.chart = new Chart(this.canvas, {
      ...config,
      plugins: [ChartLabelsPlugin, ChartCenterTextPlugin],
    });
  }

  /**
   * May be called with nothing drawn. Without a chart, the next `draw` builds one even if the
   * shape is the same.
   */
  clear(): void {
    this.chart?.destroy();
    this.chart = undefined;
    this.canvas.remove();
  }
}
