/*
 * Pins down `placeBox` with worked positions, then with random scenes. The scenes share a target
 * of 40 by 20 and a box of 200 by 100, and vary the target's origin, the page and the rules.
 */
import * as fc from 'fast-check';
import { placeBox, type PlacementScene } from './place-box';
import { POPOVER_PLACEMENT, TOUR_BOX_PLACEMENT } from './placement-rules';

const scene = (left: number, top: number, page = { width: 1000, height: 800 }): PlacementScene => ({
  target: { left, top, width: 40, height: 20 },
  box: { width: 200, height: 100 },
  page,
});

describe('placeBox', () => {
  // For 'top', left is 500 + (40 - 200) / 2 = 420 and top is 400 - 15 - 100 = 285, with the arrow
  // at 200 / 2 - 10 = 90. 'elsewhere' names no side and is treated as 'bottom'.
  it.each([
    ['top', 420, 285, { side: 'bottom', left: 90, top: 100 }],
    ['right', 555, 360, { side: 'left', left: -10, top: 40 }],
    ['bottom', 420, 435, { side: 'top', left: 90, top: -10 }],
    ['left', 285, 360, { side: 'right', left: 200, top: 40 }],
    ['elsewhere', 420, 435, { side: 'top', left: 90, top: -10 }],
  ])('places a box %s', (side, left, top, arrow) => {
    expect(placeBox(side, scene(500, 400), POPOVER_PLACEMENT)).toMatchObject({ left, top, arrow });
  });

  it('keeps off the side edges with the arrow still at the middle of the target', () => {
    // Centred, the box would run from 860 to 1060, 60 past the page. It moves back by 60 + 10 to
    // 790, and the arrow moves 70 the other way, from 90 to 160.
    expect(placeBox('bottom', scene(940, 100), POPOVER_PLACEMENT)).toMatchObject({
      left: 790,
      arrow: { left: 160 },
    });
    // Here it would start at -60, so it moves right by 70 and the arrow goes from 90 to 20.
    expect(placeBox('bottom', scene(20, 100), POPOVER_PLACEMENT)).toMatchObject({
      left: 10,
      arrow: { left: 20 },
    });
  });

  it('lifts a tour box off the bottom edge wholly, a popover on the right by half', () => {
    const low = scene(500, 770);
    // Beside this target the box would run from 730 to 830, 30 too far. With the margin of 10 the
    // whole lift is 40, giving 690; half of it gives 710.
    expect(placeBox('right', low, TOUR_BOX_PLACEMENT).top).toBe(690);
    expect(placeBox('right', low, POPOVER_PLACEMENT).top).toBe(710);
    expect(placeBox('left', low, POPOVER_PLACEMENT).top).toBe(690);
  });

  it('walks round the target, and ends in the centre when no side has room', () => {
    // Above the target the box would start at 20 - 15 - 100 = -95, so the top has no room.
    expect(placeBox('top', scene(500, 20), POPOVER_PLACEMENT).position).toBe('right');
    expect(placeBox('top', scene(900, 20), TOUR_BOX_PLACEMENT).position).toBe('bottom');
    expect(placeBox('right', scene(500, 790), POPOVER_PLACEMENT).position).toBe('top');
    // The page is wider than the box, so left is (240 - 200) / 2 = 20, but it is lower than the
    // box, so top is the margin of 10. `topFailed` shows that the walk came past the top.
    expect(placeBox('left', scene(100, 50, { width: 240, height: 90 }), POPOVER_PLACEMENT)).toEqual(
      {
        position: 'center',
        left: 20,
        top: 10,
        topFailed: true,
      },
    );
  });

  it('never covers the target from a side', async () => {
    const sides = fc.constantFrom('top', 'right', 'bottom', 'left');
    const rules = fc.constantFrom(POPOVER_PLACEMENT, TOUR_BOX_PLACEMENT);
    await fc.assert(
      fc.property(sides, rules, fc.nat(400), fc.nat(250), (side, rule, x, y) => {
        const { position, left, top } = placeBox(
          side,
          scene(x, y, { width: 400, height: 220 }),
          rule,
        );
        // Being clear of the target along one axis is enough. The centre is exempt, since a box
        // there may cover it.
        return (
          position === 'center' || left > x + 40 || left + 200 < x || top > y + 20 || top + 100 < y
        );
      }),
    );
  });
});
