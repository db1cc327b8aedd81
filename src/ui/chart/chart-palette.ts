/** A fill and the text on it. Charts resolve the theme's variables when they draw. */
export interface ChartColor {
  bgcolor: string;
  color: string;
}

const palette = (hues: string): readonly ChartColor[] =>
  hues.split(' ').map((hue) => ({ bgcolor: `var(--q-chart-${hue})`, color: 'var(--q-on-chart)' }));

/** Neighbours differ as much as they can. */
export const CHART_PALETTE = /* @__PURE__ */ palette(
  'orange red lime pink blue coral sky violet purple teal orchid green',
);

/** A palette that goes once round the colour wheel. */
export const CHART_PALETTE_GRADIENT = /* @__PURE__ */ palette(
  'violet purple orchid pink red coral orange yellow lime green teal sky blue',
);
