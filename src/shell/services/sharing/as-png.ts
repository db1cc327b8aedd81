/**
 * An image's data URL in the only format that the browsers' clipboards all accept. One that
 * can't be redrawn stays as it is, for the clipboard to take or refuse.
 */
export async function asPng(dataUrl: string): Promise<string> {
  if (dataUrl.startsWith('data:image/png')) return dataUrl;
  try {
    const image = Object.assign(new Image(), { src: dataUrl });
    await image.decode();
    const size = { width: image.naturalWidth, height: image.naturalHeight };
    const canvas = Object.assign(document.createElement('canvas'), size);
    const context = canvas.getContext('2d');
    if (!context) return dataUrl;
    context.drawImage(image, 0, 0, size.width, size.height);
    return canvas.toDataURL('image/png');
  } catch {
    return dataUrl;
  }
}
