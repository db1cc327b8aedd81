/** The gap between a target and the box that points at it, in pixels. */
export const TOUR_DISTANCE_FROM_TARGET = 15;
export const TOUR_ARROW_SIZE = 10;
const EDGE_MARGIN = 10;

export type BoxSide = 'top' | 'right' | 'bottom' | 'left';
export type BoxPosition = BoxSide | 'center';

export interface BoxSize {
  width: number;
  height: number;
}

export interface BoxOrigin {
  left: number;
  top: number;
}

export interface PlacementScene {
  target: BoxOrigin & BoxSize;
  box: BoxSize;
  /** The area to stay within. It begins at the origin of the target's coordinates. */
  page: BoxSize;
}

export interface PlacementRules {
  /** Where to go when `side` will not do; nothing to stay. `topFailed`: the top was left before. */
  fallback(side: BoxSide, scene: PlacementScene, topFailed: boolean): BoxPosition | undefined;
  /** The share of its overflow by which a box beside its target is lifted off the bottom edge. */
  bottomLift(side: BoxSide, scene: PlacementScene): number;
}

export interface Placement extends BoxOrigin {
  position: BoxPosition;
  /** Relative to the box; `side` is the side of the box that it sits on. None in the centre. */
  arrow?: BoxOrigin & { side: BoxSide };
  /** Whether the top side failed. Pass it back when the same box is placed again. */
  topFailed: boolean;
}

const OPPOSITE = { top: 'bottom', right: 'left', bottom: 'top', left: 'right' } as const;

/** Places a box beside its target, walking round it until a side has room. The default is below. */
export function placeBox(
  wanted: string | null | undefined,
  scene: PlacementScene,
  rules: PlacementRules,
  topFailed = false,
): Placement {
  if (wanted === 'center') return { position: wanted, ...centred(scene), topFailed };

  const side = wanted === 'top' || wanted === 'right' || wanted === 'left' ? wanted : 'bottom';
  const next = rules.fallback(side, scene, topFailed);
  if (next) return placeBox(next, scene, rules, topFailed || side === 'top');

  const place = side === 'top' || side === 'bottom' ? aboveOrBelow : beside;
  return { position: side, ...place(side, scene, rules), topFailed };
}

function aboveOrBelow(side: BoxSide, { target, box, page }: PlacementScene) {
  const left = target.left + (target.width - box.width) / 2;
  const shift = shiftInside(left, box.width, page.width, 1);
  return {
    left: left + shift,
    top: offTarget(side === 'top', target.top, target.height, box.height),
    arrow: {
      side: OPPOSITE[side],
      left: box.width / 2 - TOUR_ARROW_SIZE - shift,
      top: side === 'top' ? box.height : -TOUR_ARROW_SIZE,
    },
  };
}

function beside(side: BoxSide, scene: PlacementScene, rules: PlacementRules) {
  const { target, box, page } = scene;
  const top = target.top + (target.height - box.height) / 2;
  const shift = shiftInside(top, box.height, page.height, rules.bottomLift(side, scene));
  return {
    left: offTarget(side === 'left', target.left, target.width, box.width),
    top: top + shift,
    arrow: {
      side: OPPOSITE[side],
      left: side === 'left' ? box.width : -TOUR_ARROW_SIZE,
      top: box.height / 2 - TOUR_ARROW_SIZE - shift,
    },
  };
}

function offTarget(before: boolean, start: number, targetLength: number, length: number): number {
  return before
    ? start - TOUR_DISTANCE_FROM_TARGET - length
    : start + targetLength + TOUR_DISTANCE_FROM_TARGET;
}

/** How far to move a box along one axis so that it comes off the edges. */
function shiftInside(start: number, length: number, room: number, share: number): number {
  const excess = start + length - room;
  return (start < 0 ? EDGE_MARGIN - start : 0) - (excess > 0 ? (excess + EDGE_MARGIN) * share : 0);
}

function centred({ box, page }: PlacementScene): BoxOrigin {
  const middle = (length: number, room: number) =>
    length < room ? (room - length) / 2 : EDGE_MARGIN;
  return { left: middle(box.width, page.width), top: middle(box.height, page.height) };
}
