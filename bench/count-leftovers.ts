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

/** The listeners, nodes and data that a page holds after a garbage collection. */
export async function countLeftovers(page: Page) {
  // Lets the stores be written and the last timers end.
  await page.waitForTimeout(3000);
  const browser = await page.context().newCDPSession(page);
  await browser.send('HeapProfiler.collectGarbage');
  // The browser's own count of nodes includes those of the drawn images that it still caches.
  const { jsEventListeners } = await browser.send('Memory.getDOMCounters');
  const { bytesOfData, detachedNodes } = await readHeap(browser);
  const elements = await page.evaluate(() => document.querySelectorAll('*').length);
  return { listeners: jsEventListeners, nodes: elements + detachedNodes, kB: bytesOfData / 1024 };
}
