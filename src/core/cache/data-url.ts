/** Well below the number of arguments that a call may have. */
const CHUNK = 8192;

export async function blobToDataUrl(blob: Blob): Promise<string> {
  const bytes = new Uint8Array(await blob.arrayBuffer());
  let binary = '';
  for (let start = 0; start < bytes.length; start += CHUNK) {
    // Each byte becomes one character with a code from 0 to 255, the range that btoa accepts.
    binary += String.fromCharCode(...bytes.subarray(start, start + CHUNK));
  }
  return `data:${blob.type};base64,${btoa(binary)}`;
}

export function dataUrlToBlob(url: string): Blob {
  // A failed match leaves base64 undefined, while an empty payload matches as '' and gives an
  // empty blob.
  const [, type, base64] = /^data:(.*);base64,([^,]*)$/.exec(url) ?? [];
  if (base64 === undefined) throw new Error('Not a data URL.');
  return new Blob([Uint8Array.from(atob(base64), (byte) => byte.charCodeAt(0))], { type });
}
