export interface WindowGeometry {
  count: number;
  itemsPerRow: number;
  rowHeight: number;
  /** How far the top of the viewport lies below the top of the list; negative while above it. */
  scrolled: number;
  viewportHeight: number;
  /** Viewport heights to keep alive above and below. */
  bufferLength: number;
}

export interface VirtualWindow {
  /** The first and the last live item. */
  minIndex: number;
  maxIndex: number;
  /** Where the row of the first live item begins, in pixels from the top of the list. */
  top: number;
  /** How far the viewport can move before it shows a row that is not live. */
  reach: { up: number; down: number };
}

/** Which items of a long list must exist, and where they stand. */
export function computeWindow(geometry: WindowGeometry): VirtualWindow {
  const { count, itemsPerRow, rowHeight, scrolled, viewportHeight, bufferLength } = geometry;
  const buffer = viewportHeight * bufferLength;
  const rowAt = (y: number) => Math.max(0, y) / rowHeight;
  const minIndex = Math.min(count - 1, Math.floor(rowAt(scrolled - buffer)) * itemsPerRow);
  const lastRow = Math.ceil(rowAt(scrolled + viewportHeight + buffer));
  const maxIndex = Math.min(count - 1, lastRow * itemsPerRow);

  const top = Math.max(0, Math.floor(minIndex / itemsPerRow)) * rowHeight;
  const bottom = Math.floor((maxIndex + 1) / itemsPerRow) * rowHeight;
  const reach = {
    up: minIndex > 0 ? scrolled - top : Infinity,
    down: maxIndex < count - 1 ? bottom - scrolled - viewportHeight : Infinity,
  };
  return { minIndex, maxIndex, top, reach };
}
