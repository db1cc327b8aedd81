import AxeBuilder from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';

const builder = createRequire(import.meta.url).resolve('@axe-core/playwright');
const source = readFileSync(createRequire(builder).resolve('axe-core/axe.min.js'), 'utf8');

/**
 * The serious and critical findings of axe, such as "color-contrast: <p>…</p>". The script comes
 * into each document once: the builder alone would bring it in twice for every run, and that takes
 * several times as long as the checks.
 */
export async function findingsOf(page: Page, within = 'html'): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(source);
  const { violations } = await new AxeBuilder({ page, axeSource: '0' })
    .setLegacyMode()
    // The style sheets and media are read again only for rules below "serious".
    .options({ resultTypes: ['violations'], preload: false })
    .include(within)
    .analyze();
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html}`));
}
