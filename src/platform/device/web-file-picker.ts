import type { FilePickerPlugin, FilePickerOptions, PickedFile } from './sharing-plugins';

/** The browser's file chooser. */
export class WebFilePicker implements FilePickerPlugin {
  async pickFiles({ types, limit }: FilePickerOptions): Promise<{ files: PickedFile[] }> {
    const input = document.createElement('input');
    Object.assign(input, {
      type: 'file',
      hidden: true,
      accept: types?.join(),
      multiple: limit !== 1,
    });
    // Safari may forget an input that is not in the page before the user has chosen.
    document.body.append(input);
    const chosen = new Promise<File[]>((resolve, reject) => {
      input.addEventListener('change', () => resolve([...(input.files ?? [])]));
      input.addEventListener('cancel', () => reject(new Error('pickFiles canceled.')));
    });
    input.click();
    const files = await chosen.finally(() => input.remove());
    return { files: files.map((blob) => ({ name: blob.name, blob })) };
  }
}
