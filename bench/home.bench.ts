import type { Page } from '@playwright/test';
import { homeIsFilled } from '../e2e/support/home';
import { inBrowser } from './browser';
import { type Benchmark, type Row, under } from './harness';

/** The tall window has every section in view: a shift outside the window isn't reported. */
const WINDOWS = {
  phone: { width: 390, height: 844 },
  tablet: { width: 820, height: 1180 },
  desktop: { width: 1440, height: 900 },
  'tall phone': { width: 390, height: 3200 },
  'tall desktop': { width: 1440, height: 2800 },
};

/** The sum of all layout shifts of a first visit, until every section is filled. */
async function measureShift(page: Page): Promise<number> {
  await page.goto('/');
  await homeIsFilled(page);
  await page.waitForLoadState('networkidle');
  return page.evaluate(() => {
    const observer = new PerformanceObserver(() => undefined);
    observer.observe({ type: 'layout-shift', buffered: true });
    const shifts = observer.takeRecords() as (PerformanceEntry & { value: number })[];
    return shifts.reduce((sum, { value }) => sum + value, 0);
  });
}

const benchmark: Benchmark = async () => {
  const rows: Row[] = [];
  for (const [name, size] of Object.entries(WINDOWS)) {
    const shift = await inBrowser('app', async (page) => {
      await page.setViewportSize(size);
      return measureShift(page);
    });
    rows.push(under(5, { work: `home page, ${name}: layout shift`, ours: shift * 100, unit: '%' }));
  }
  return rows;
};

export default benchmark;
