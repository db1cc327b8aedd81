import { afterRenderEffect, computed, effect, untracked } from '@angular/core';

const SLIDE = { duration: 200, easing: 'ease' };

/**
 * Lets the tiles of a list slide from their old places when the order changes. Needs the injection
 * context of the list's component, whose effects run before its view is updated.
 *
 * @param order A text that changes with the order, and not when a tile only looks different.
 * @param isSuspended True around a drag, when the CDK has already moved the tiles.
 */
export function slideTiles(
  list: HTMLElement,
  order: () => string,
  isSuspended: () => boolean,
): void {
  const currentOrder = computed(order);
  let before: { tile: HTMLElement; x: number; y: number }[] = [];

  effect(() => {
    currentOrder();
    const isStill =
      untracked(isSuspended) || matchMedia('(prefers-reduced-motion: reduce)').matches;
    const tiles = isStill ? [] : [...list.querySelectorAll<HTMLElement>('.slot')];
    before = tiles
      .filter((tile) => tile.offsetParent)
      .map((tile) => ({ tile, x: tile.offsetLeft, y: tile.offsetTop }));
  });

  afterRenderEffect(() => {
    currentOrder();
    const shifts = before
      .filter(({ tile }) => tile.offsetParent)
      .map(({ tile, x, y }) => ({ tile, x: x - tile.offsetLeft, y: y - tile.offsetTop }));
    before = [];
    for (const { tile, x, y } of shifts) {
      if (x || y) tile.animate({ translate: [`${x}px ${y}px`, '0 0'] }, SLIDE);
    }
  });
}
