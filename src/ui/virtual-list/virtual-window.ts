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
  return windowOf(geometry, minIndex, Math.min(count - 1, lastRow * itemsPerRow));
}

export interface WindowGrowth {
  /** How many items may be built in this step. Those in view are built however many they are. */
  budget: number;
  isBuilt(index: number): boolean;
  /** The list is being scrolled up, so the buffer above it comes first. */
  upwards: boolean;
}

/** One step towards the whole window: what is in view, what is built already, and a little more. */
export function growWindow(
  geometry: WindowGeometry,
  { budget, isBuilt, upwards }: WindowGrowth,
): VirtualWindow & { isWhole: boolean } {
  const { itemsPerRow } = geometry;
  const whole = computeWindow(geometry);
  let { minIndex, maxIndex } = computeWindow({ ...geometry, bufferLength: 0 });

  const afford = (from: number, to: number) => {
    let cost = 0;
    for (let index = Math.max(0, from); index <= to; index++) if (!isBuilt(index)) cost++;
    const isAffordable = !cost || budget > 0;
    budget -= cost;
    return isAffordable;
  };
  const growDown = () => {
    while (maxIndex < whole.maxIndex && afford(maxIndex + 1, maxIndex + 1)) maxIndex++;
  };
  // By whole rows, since the first item begins one.
  const growUp = () => {
    while (minIndex > whole.minIndex) {
      const rowStart = Math.floor((minIndex - 1) / itemsPerRow) * itemsPerRow;
      if (!afford(rowStart, minIndex - 1)) return;
      minIndex = rowStart;
    }
  };

  afford(minIndex, maxIndex);
  for (const grow of upwards ? [growUp, growDown] : [growDown, growUp]) grow();
  const isWhole = minIndex === whole.minIndex && maxIndex === whole.maxIndex;
  return { ...windowOf(geometry, minIndex, maxIndex), isWhole };
}

function windowOf(geometry: WindowGeometry, minIndex: number, maxIndex: number): VirtualWindow {
  const { count, itemsPerRow, rowHeight, scrolled, viewportHeight } = geometry;
  const top = Math.max(0, Math.floor(minIndex / itemsPerRow)) * rowHeight;
  const bottom = Math.floor((maxIndex + 1) / itemsPerRow) * rowHeight;
  const reach = {
    up: minIndex > 0 ? scrolled - top : Infinity,
    down: maxIndex < count - 1 ? bottom - scrolled - viewportHeight : Infinity,
  };
  return { minIndex, maxIndex, top, reach };
}
