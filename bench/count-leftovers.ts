import type { CDPSession, Page } from '@playwright/test';

const DETACHED = 2;
const ENGINE_TYPES = ['code', 'hidden', 'native', 'synthetic'];

interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } };
  nodes: number[];
}

/** The heap as a whole also grows by the code that the engine compiles as the visits repeat. */
async function readHeap(browser: CDPSession) {
  const chunks: string[] = [];
  browser.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => chunks.push(chunk));
  await browser.send('HeapProfiler.takeHeapSnapshot');
  const { snapshot, nodes } = JSON.parse(chunks.join('')) as HeapSnapshot;
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const isData = types[0].map((type) => !ENGINE_TYPES.includes(type));
  const heap = { bytesOfData: 0, detachedNodes: 0 };
  for (let start = 0; start < nodes.length; start += fields.length) {
    const read = (field: string) => nodes[start + fields.indexOf(field)]!;
    if (isData[read('type')]) heap.bytesOfData += read('self_size');
    if (read('detachedness') === DETACHED) heap.detachedNodes++;
  }
  return heap;
}

/**
 * The browser's own counts after a garbage collection. Its nodes include those of the drawn images
 * that it still caches.
 */
async function countInBrowser(browser: CDPSession, page: Page) {
  // Lets the stores be written, the last images arrive or give up, and the last timers end.
  await page.waitForTimeout(3000);
  await browser.send('HeapProfiler.collectGarbage');
  return browser.send('Memory.getDOMCounters');
}

/** The nodes and listeners of a page. Quick on any page, and right where no images are cached. */
export async function countDom(page: Page) {
  const browser = await page.context().newCDPSession(page);
  const { nodes, jsEventListeners } = await countInBrowser(browser, page);
  await browser.detach();
  return { nodes, listeners: jsEventListeners };
}

/** The listeners, nodes and data that a page holds. Reads the whole heap, which takes a while. */
export async function countLeftovers(page: Page) {
  const browser = await page.context().newCDPSession(page);
  const { jsEventListeners } = await countInBrowser(browser, page);
  const { bytesOfData, detachedNodes } = await readHeap(browser);
  const elements = await page.evaluate(() => document.querySelectorAll('*').length);
  return { listeners: jsEventListeners, nodes: elements + detachedNodes, kB: bytesOfData / 1024 };
}
