/*
 * Loads the theme gallery once in each of Ionic's two styles, checks its accessibility and waits
 * for the app's own font.
 */
import { expect, expectAccessible, test } from '../support';

for (const mode of ['md', 'ios']) {
  test(`Ionic's ${mode} components are readable in both themes, in our own fonts`, async ({
    page,
  }) => {
    await page.goto(`/theme?ionic:mode=${mode}`);
    await expect(page.getByRole('button', { name: 'Alert' })).toBeVisible();
    await expectAccessible(page);
    const loaded = () =>
      page.evaluate(() => {
        const families: string[] = [];
        // A browser fetches a font face when some text needs it, so `loaded` shows that the family
        // is in use, not merely declared.
        document.fonts.forEach((font) => font.status === 'loaded' && families.push(font.family));
        return families;
      });
    await expect.poll(loaded).toContain('Hanken Grotesk Variable');
  });
}
