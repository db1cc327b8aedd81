import type { ChartLabelsOptions } from '#ui';

/** Each value is written on its slice or bar, in a colour that can be read on that mana colour. */
export const VALUE_LABELS: ChartLabelsOptions = {
  render: 'value',
  precision: 2,
  font: {
    size: 12,
    style: 'bold',
    color: ({ label, dataset }) =>
      [label, dataset.label].includes('Black') ? 'var(--q-on-mana-b)' : 'var(--q-on-mana)',
  },
};

export const LEGEND = { position: 'right', labels: { boxWidth: 10, font: { size: 10 } } } as const;
