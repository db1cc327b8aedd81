import {
  type BoxSide,
  type PlacementRules,
  type PlacementScene,
  TOUR_ARROW_SIZE,
} from './place-box';

const CLOCKWISE = { top: 'right', right: 'bottom', bottom: 'left', left: 'top' } as const;

function hasRoom(side: BoxSide, { target, box, page }: PlacementScene): boolean {
  const spare = {
    top: target.top - box.height,
    right: page.width - target.left - target.width - box.width,
    bottom: page.height - target.top - target.height - box.height,
    left: target.left - box.width,
  };
  return spare[side] >= TOUR_ARROW_SIZE;
}

/** The box of a tour step goes round clockwise, and to the centre when the top fails twice. */
export const TOUR_BOX_PLACEMENT: PlacementRules = {
  fallback(side, scene, topFailed) {
    if (hasRoom(side, scene)) return undefined;
    return side === 'top' && topFailed ? 'center' : CLOCKWISE[side];
  },
  bottomLift: () => 1,
};

/** A popover goes round likewise, but does not stand beside a target that the bottom edge cuts. */
export const POPOVER_PLACEMENT: PlacementRules = {
  fallback(side, scene, topFailed) {
    if (side === 'top' && topFailed) return 'center';
    if (!hasRoom(side, scene)) return CLOCKWISE[side];
    const cut = scene.target.top + scene.target.height > scene.page.height;
    return cut && (side === 'left' || side === 'right') ? 'top' : undefined;
  },
  bottomLift: (side, { target, box, page }) =>
    side === 'left' && target.top + box.height + TOUR_ARROW_SIZE > page.height ? 1 : 0.5,
};
