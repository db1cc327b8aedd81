import type { Chart, ChartData, ChartDataset, ChartOptions } from 'chart.js';

export type ChartKind = 'bar' | 'doughnut' | 'line' | 'pie' | 'polarArea';
export type ChartSourceData = ChartData<ChartKind, (number | null)[], string>;

/** The chart library's options and those of our two plugins. A colour may be `var(--name)`. */
export type ChartSourceOptions = ChartOptions & {
  cutout?: number | string;
  rotation?: number;
  circumference?: number;
  centerText?: ChartCenterTextOptions;
  plugins?: { labels?: ChartLabelsOptions | false };
};

export interface ChartLabelContext {
  label: string;
  value: number;
  percentage: number;
  dataset: ChartDataset;
  index: number;
}

export interface ChartLabelImage {
  src: string;
  width: number;
  height: number;
}

export type ChartLabelColor =
  | string
  | readonly string[]
  | ((context: ChartLabelContext & { backgroundColor: unknown }) => string);

export interface ChartLabelsOptions {
  render?:
    | 'value'
    | 'label'
    | 'image'
    | 'percentage'
    | ((context: ChartLabelContext) => string | number | ChartLabelImage | null | undefined);
  position?: 'default' | 'border' | 'outside';
  /** Bend the text along its slice. */
  arc?: boolean;
  /** Draw labels even where they do not fit. */
  overlap?: boolean;
  showZero?: boolean;
  /** Unless 0, labels that read as a smaller number are left out. */
  minValue?: number;
  precision?: number;
  /** Let rounded percentages add up to more than 100. */
  showActualPercentages?: boolean;
  textMargin?: number;
  outsidePadding?: number;
  images?: readonly ChartLabelImage[];
  textShadow?: boolean;
  shadowOffsetX?: number;
  shadowOffsetY?: number;
  shadowColor?: string;
  shadowBlur?: number;
  font?: { size?: number; color?: ChartLabelColor; style?: string; family?: string };
}

export type ChartOffset = number | ((chart: Chart) => number);

export interface ChartCenterTextOptions {
  display?: boolean;
  text?: string;
  subtext?: string;
  /** A canvas font, or only a size such as "14px". */
  font?: string;
  textOffsetX?: ChartOffset;
  textOffsetY?: ChartOffset;
  subtextOffsetX?: ChartOffset;
  subtextOffsetY?: ChartOffset;
}
