import { readFileSync } from 'node:fs';
import { expect, test } from '../support';

interface BuildStats {
  outputs: Record<string, { inputs: Record<string, { bytesInOutput: number }> }>;
}

/** What the cards page must be able to show without. */
const NOT_AT_FIRST = [
  /node_modules\/(@?firebase|chart\.js|jspdf|dexie|papaparse|fast-xml-parser|diff-match-patch|qrcode)\//,
  /@ionic\/angular\/dist\/standalone\/.*(modal|popover|select|datetime|alert)(-controller)?\.js/,
  /^src\/(?!util|platform|core|cards|ui|app|host|theme|main)/,
  /^src\/cards\/pages\/(?!overview|results|cards-routes)/,
];

function sourcesOf(stats: BuildStats, address: URL): string[] {
  const inputs = stats.outputs[address.pathname.slice(1)]?.inputs ?? {};
  return Object.keys(inputs).filter((source) => inputs[source]?.bytesInOutput);
}

test('the cards page shows without the heavy libraries and the other areas', async ({
  page,
  appDir,
}) => {
  const stats = JSON.parse(readFileSync(`${appDir}.stats.json`, 'utf8')) as BuildStats;
  const unwantedIn = (address: URL) =>
    sourcesOf(stats, address).filter((source) => NOT_AT_FIRST.some((rule) => rule.test(source)));
  // Such files never arrive, so it does not matter how soon they are asked for.
  await page.route(
    (address) => unwantedIn(address).length > 0,
    () => undefined,
  );

  await page.goto('/cards', { waitUntil: 'commit' });
  const entry = page.locator('script[type=module]');
  const main = new URL((await entry.getAttribute('src')) ?? '', page.url());
  expect(sourcesOf(stats, main)).toContain('src/main.ts');
  expect(unwantedIn(main)).toEqual([]);
  await expect(page.locator('a.tile').first()).toBeVisible();
});

test('the page is dark before any script has run', async ({ page }) => {
  await page.route('**/*.js', () => undefined);
  await page.goto('/cards', { waitUntil: 'commit' });
  await expect(page.locator('body')).toHaveCSS('background-color', 'rgb(12, 18, 41)');
});
