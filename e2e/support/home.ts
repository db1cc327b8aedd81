import { expect, type Page } from '@playwright/test';

/** Waits until no section of the home page is loading, empty or failed. */
export async function homeIsFilled(page: Page): Promise<void> {
  const within = { timeout: 30_000 };
  await expect(page.locator('app-home-sections')).toBeVisible(within);
  await expect(page.locator('app-home app-placeholder')).toHaveCount(0, within);
}
