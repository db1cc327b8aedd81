import type { Locator, Page } from '@playwright/test';
import { expect } from '@playwright/test';
import { actionMenu } from './drivers';

export interface Point {
  x: number;
  y: number;
}

/** A point of an element, as shares of its width and height. */
export async function pointOf(target: Locator, across = 0.5, down = 0.5): Promise<Point> {
  const { x, y, width, height } = (await target.boundingBox())!;
  return { x: x + width * across, y: y + height * down };
}

/** A mouse, or a finger that the browser may also take for scrolling. */
export async function pointerOf(page: Page, isTouch: boolean) {
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Point[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints });
  let at: Point = { x: 0, y: 0 };
  return {
    async down(point: Point): Promise<void> {
      at = point;
      if (isTouch) return void (await touch('touchStart', point));
      await page.mouse.move(point.x, point.y);
      await page.mouse.down();
    },
    async move(to: Point, steps = 8): Promise<void> {
      const from = at;
      at = to;
      if (!isTouch) return page.mouse.move(to.x, to.y, { steps });
      for (let step = 1; step <= steps; step++) {
        const share = step / steps;
        const x = from.x + (to.x - from.x) * share;
        await touch('touchMove', { x, y: from.y + (to.y - from.y) * share });
      }
    },
    async up(): Promise<void> {
      await (isTouch ? touch('touchEnd') : page.mouse.up());
    },
  };
}

/** The table that is on screen. */
export function gameTable(page: Page, { isTouch = false } = {}) {
  const root = page.locator('qv-decklist-simulate:not(.ion-page-hidden)').last();
  const button = (name: string | RegExp) => root.getByRole('button', { name, exact: true });
  /** A pile, a row such as "mana", "hand" for the hand bar, or "active" for the large zone. */
  const grid = (name: string) =>
    root.locator(name === 'active' ? '.active-zone' : `[aria-label="${name}"]:not(.active-zone)`);
  const cards = (name: string, cardName?: string) =>
    grid(name).locator(cardName ? `.slot:has(img[alt^="${cardName}"])` : '.slot');
  // Cards in the hand bar overlap, so only their start is sure to be free.
  const spot = { position: { x: 14, y: 30 } };
  const tap = (card: Locator) => (isTouch ? card.tap(spot) : card.click(spot));

  return {
    root,
    button,
    grid,
    cards,
    tap,
    zone: (name: string) => button(new RegExp(`^${name}( • \\d+)?$`)),
    life: root.getByRole('group', { name: 'Life' }),
    phase: root.locator('qv-phase-bar .step'),
    names: (name: string) =>
      cards(name)
        .locator('img')
        .evaluateAll((images) => images.map((image) => image.getAttribute('alt')?.split(' [')[0])),

    async keep(): Promise<void> {
      await button(/^Keep \d$/).click();
      await expect(grid('mana')).toBeVisible();
    },
    /** Draws until the hand holds the card. */
    async inHand(name: string): Promise<Locator> {
      while (!(await cards('hand', name).count())) {
        const count = await cards('hand').count();
        await button('DRAW').click();
        await expect(cards('hand')).toHaveCount(count + 1);
      }
      return cards('hand', name).first();
    },
    /** Opens the card's sheet, and follows the entries. */
    async act(card: Locator, ...entries: (string | RegExp)[]): Promise<void> {
      if (isTouch) await card.dblclick(spot);
      else await card.click({ ...spot, button: 'right' });
      for (const entry of entries) await actionMenu(page).choose(entry);
    },
    /** Drags a card over each stop in turn, and drops it on the last. */
    async drag(card: Locator, ...stops: (Locator | Point)[]): Promise<void> {
      await expect(page.locator('ion-action-sheet, ion-modal.show-modal')).toHaveCount(0);
      await card.scrollIntoViewIfNeeded();
      // A finger that sets out along a list's scroll direction scrolls it.
      const isInBar = await card.evaluate((slot) => !!slot.closest('.horizontal'));
      const pointer = await pointerOf(page, isTouch);
      const start = await pointOf(card, 0.25);
      await pointer.down(start);
      await pointer.move({ x: start.x + (isInBar ? 0 : 24), y: start.y - (isInBar ? 24 : 0) }, 2);
      await expect(page.locator('.cdk-drag-preview')).toBeAttached();
      for (const stop of stops) {
        if (!('x' in stop)) await expect(stop).toBeVisible();
        await pointer.move('x' in stop ? stop : await pointOf(stop));
      }
      await pointer.up();
      await expect(root.locator('qv-floating-controls')).toBeVisible();
    },
  };
}
