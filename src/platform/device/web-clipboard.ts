import type { ClipboardEntry, ClipboardPlugin } from './sharing-plugins';

/** The browser's clipboard. A page that came over plain HTTP has none, and every call fails. */
export class WebClipboard implements ClipboardPlugin {
  async write({ string, url, image }: ClipboardEntry): Promise<void> {
    const text = string ?? url;
    if (text !== undefined) return navigator.clipboard.writeText(text);
    if (image === undefined) throw new Error('Nothing to write.');
    const load = async () => (await fetch(await image)).blob();
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': load() })]);
  }

  async read(): Promise<{ value: string }> {
    return { value: await navigator.clipboard.readText() };
  }
}
