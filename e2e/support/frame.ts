import { expect, type Locator, type Page } from '@playwright/test';

/** The places of the page frame. */
export function frameOf(page: Page) {
  return {
    /** The page on screen. Ionic keeps those that were left. */
    current: page.locator('ion-router-outlet > :has(> qv-master-detail.enabled)'),
    panel: page.locator('.detail.docked qv-template-detail'),
    sheet: page.locator('ion-modal.show-modal qv-template-detail'),
    tools: page.locator('ion-menu.global-tools.show-menu'),
  };
}

/** Marks an element, and gives a locator that finds none that was built in its place. */
export async function mark(element: Locator): Promise<Locator> {
  const id = crypto.randomUUID();
  await element.evaluate((found, id) => found.setAttribute('data-mark', id), id);
  return element.page().locator(`[data-mark="${id}"]`);
}

export async function expectSettled(page: Page): Promise<void> {
  const running = () =>
    document
      .getAnimations()
      .filter((one) => one.playState === 'running' && one.effect?.getTiming().iterations === 1)
      .length;
  await expect.poll(() => page.evaluate(running)).toBe(0);
}
