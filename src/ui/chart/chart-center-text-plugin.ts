import type { Chart, Plugin } from 'chart.js';
import type { ChartOffset, ChartSourceOptions } from './chart-options';

/** Left of the middle, as a doughnut is when it has its legend on the right. */
const HORIZONTAL_SHARE = 0.36;
const SUBTEXT_DROP = 15;

/** Writes a text and a subtext into a doughnut. */
export const ChartCenterTextPlugin: Plugin = {
  id: 'centerText',

  beforeDraw(chart: Chart) {
    // The configuration, since `chart.options` would call the offset functions in its own way.
    const options = (chart.config.options as ChartSourceOptions | undefined)?.centerText;
    if (!options?.display) return;

    const { ctx, width, height } = chart;
    const { text, subtext, font = `${(height / 100).toFixed(2)}em` } = options;
    const pixels = (offset: ChartOffset = 0) =>
      typeof offset === 'number' ? offset : offset(chart);
    const write = (words: string, x: number, y: number) => {
      const left = Math.round(HORIZONTAL_SHARE * (width - ctx.measureText(words).width));
      ctx.fillText(words, left + x, height / 2 + y);
    };

    ctx.save();
    // A canvas ignores a font without a family.
    ctx.font = /\d(px|em)$/.test(font)
      ? `${font} ${chart.options.font?.family ?? 'sans-serif'}`
      : font;
    ctx.fillStyle = String(chart.options.color);
    ctx.textBaseline = 'middle';
    const x = text ? pixels(options.textOffsetX) : 0;
    const y = text ? pixels(options.textOffsetY) : 0;
    if (text) write(text, x, y);
    if (subtext) {
      const drop = text ? SUBTEXT_DROP + y : 0;
      write(subtext, x + pixels(options.subtextOffsetX), drop + pixels(options.subtextOffsetY));
    }
    ctx.restore();
  },
};
