/*
 * Checks that charts follow their data and the theme, and report clicks. A canvas has no elements
 * to ask, so the colour is read from a pixel and the data from the accessible name.
 */
import { expect, expectAccessible, test, useTheme } from '../support';

test.beforeEach(({ page }) => page.goto('/charts'));

test('charts go with their data and come back with it', async ({ page }) => {
  await expect(page.locator('.qv-chart-rendered canvas')).toHaveCount(4);
  await page.getByRole('button', { name: 'Empty' }).click();
  await expect(page.locator('canvas, .qv-chart-rendered')).toHaveCount(0);
  await page.getByRole('button', { name: 'Fill' }).click();
  await expect(page.getByRole('img', { name: /^Types: Artifact 6, Creature 22/ })).toHaveCount(4);
  await expectAccessible(page);
});

test('a slice has the colour of the theme, and reports a click', async ({ page }) => {
  const pie = page.locator('canvas').first();
  // For a canvas of 300 by 200 this is the point (165, 120), used both for the colour and for the
  // click.
  const position = await pie.evaluate(({ clientWidth, clientHeight }) => ({
    x: clientWidth / 2 + 15,
    y: clientHeight * 0.6,
  }));
  const isRed = () =>
    pie.evaluate((canvas: HTMLCanvasElement, { x, y }) => {
      // Drops the alpha value and pads each part: 255, 0, 16 becomes `#ff0010`. Canvas pixels
      // match the layout's only at a device pixel ratio of 1.
      const pixel = canvas.getContext('2d')!.getImageData(x, y, 1, 1).data.slice(0, 3);
      const hex = Array.from(pixel, (part) => part.toString(16).padStart(2, '0')).join('');
      return `#${hex}` === getComputedStyle(canvas).getPropertyValue('--q-chart-red');
    }, position);

  for (const theme of ['default', 'night'] as const) {
    await useTheme(page, theme);
    await expect.poll(isRed).toBe(true);
  }
  await pie.click({ position });
  await expect(page.locator('output')).toHaveText('Creature');
});
