import { rowHeightOf } from '#ui';
import { Numbers } from '#util';
import { CARD_ASPECT_RATIO } from '../shared';

export interface CardGridOptions {
  /** Pixels added to an item, by mode. Those of the height are for text, and grow with its size. */
  heightAdjust?: Partial<Record<string, number>>;
  widthAdjust?: Partial<Record<string, number>>;
}

export interface CardGridDimensions {
  columns: number;
  spacing: number;
  /** The tile's height, including its adjustment. */
  height: number;
  heightAdjust: number;
  /** 0 means the full width. */
  width: number;
  widthAdjust: number;
}

/** The room that the page frame gives to cards. */
export interface GridRoom {
  width: number;
  columns: number;
  /** How many of the columns the docked detail panel takes. */
  detailColumns: number;
  spacing: number;
}

const ROW_HEIGHTS: Partial<Record<string, number>> = { arena: 40, compact: 32 };

export function measureRoom(container: HTMLElement): GridRoom {
  const style = getComputedStyle(container);
  const read = (name: string, fallback: number) =>
    Numbers.ensureInteger(style.getPropertyValue(name).trim(), fallback);
  return {
    width: container.clientWidth,
    columns: read('--columns', 2),
    detailColumns: read('--detail-columns', 2),
    spacing: read('--column-spacing-base', 10),
  };
}

export function gridDimensions(
  mode: string,
  options: CardGridOptions,
  room: GridRoom | null,
  narrow: boolean,
): CardGridDimensions {
  const heightAdjust = Math.round(rowHeightOf(options.heightAdjust?.[mode] ?? 0));
  const widthAdjust = options.widthAdjust?.[mode] ?? 0;
  const start = { columns: 2, spacing: 10, height: 0, heightAdjust, width: 0, widthAdjust };
  if (mode !== 'visual') {
    // An unknown mode gets the height of rows, since a list without one would draw nothing.
    return {
      ...start,
      height: (ROW_HEIGHTS[mode] ?? rowHeightOf(60)) + heightAdjust,
      width: widthAdjust,
    };
  }
  if (!room?.width) return start;

  const { spacing } = room;
  const narrowColumns = Math.max(2, room.columns - room.detailColumns);
  const columns = narrow ? narrowColumns : room.columns;
  const width = Math.floor(room.width / columns - (spacing + spacing / narrowColumns));
  const height = Math.floor(width / CARD_ASPECT_RATIO) + heightAdjust;
  return { ...start, columns, spacing, width, height };
}
