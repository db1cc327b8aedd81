/*
 * Writes content to the device's filesystem and opens it in a viewer. The download methods and the
 * form page all go through saveAndOpenFile, which has to write first, because the opener needs the
 * URI that the write returns. Texts and Base64 data take the same path and differ only in the
 * encoding. A failure is logged where it happens and then thrown on, so that a caller can turn to
 * another way.
 */
import { inject, Service } from '@angular/core';
import { type DeviceDirectory, FILE_OPENER_PLUGIN, FILESYSTEM_PLUGIN } from '#platform';
import { html } from '#ui';
import type { FormPost } from '../links/form-post';
import { assertWebUrl } from '../links/external-url';

export interface FileOptions {
  contentType: string;
  /** The device's external storage unless given. */
  directory?: DeviceDirectory;
  /** The data is Base64, and the file gets the bytes that it stands for. */
  binary?: boolean;
  encoding?: 'utf8';
}

type Placement = Omit<FileOptions, 'contentType'>;

/** Writes files in the native builds, and shows them with the device's viewer. */
@Service()
export class FilesService {
  private readonly filesystem = inject(FILESYSTEM_PLUGIN);
  private readonly opener = inject(FILE_OPENER_PLUGIN);

  async writeFile(path: string, data: string, options: FileOptions): Promise<{ uri: string }> {
    const { contentType, directory = 'EXTERNAL', binary } = options;
    if (!contentType) throw new Error('Content type is required for native file download.');
    // Without an encoding the filesystem plugin decodes the data as Base64; with 'utf8' it stores
    // the string as it stands. An encoding in the options wins over the binary flag.
    const encoding = options.encoding ?? (binary ? undefined : 'utf8');
    return this.filesystem
      .writeFile({ path, data, directory, encoding, recursive: true })
      .catch(logFailure(path));
  }

  deleteFile(path: string, { directory = 'EXTERNAL' }: Placement = {}): Promise<void> {
    return this.filesystem.deleteFile({ path, directory });
  }

  async saveAndOpenFile(path: string, data: string, options: FileOptions): Promise<void> {
    const { uri } = await this.writeFile(path, data, options);
    const { contentType } = options;
    // If opening fails, this rejects although the file has been written, and the file stays on the
    // device.
    await this.opener.open({ filePath: uri, contentType }).catch(logFailure(path));
    console.log('File is opened', uri);
  }

  downloadCsv(name: string, text: string, options?: Placement): Promise<void> {
    // The type follows the spread, so the options can't replace it.
    return this.saveAndOpenFile(name, text, { ...options, contentType: 'text/csv' });
  }

  downloadPdf(name: string, base64: string, { directory }: Placement = {}): Promise<void> {
    const contentType = 'application/pdf';
    return this.saveAndOpenFile(name, base64, { directory, contentType, binary: true });
  }

  /** Opens a page that posts the form at once. Takes http and https URLs only. */
  async openHtmlForm(path: string, options: FormPost & Placement): Promise<void> {
    // Checked before anything is written, because the page posts by itself once it opens.
    assertWebUrl(options.url);
    const { directory } = options;
    await this.saveAndOpenFile(path, formPage(options), { directory, contentType: 'text/html' });
  }
}

/**
 * The handler rethrows the same error, and its return type of never leaves the type of the promise
 * it is chained to unchanged.
 */
function logFailure(path: string): (error: unknown) => never {
  return (error) => {
    console.error('Native file download failed', path, error);
    throw error;
  };
}

function formPage({ url, formData }: FormPost): string {
  const fields = Object.entries(formData).map(
    ([name, value]) => html`<input type="hidden" name="${name}" value="${String(value)}" />`,
  );
  // A field named "submit" would hide the form's own method, so the script calls it through the
  // prototype. The button fills the window, so a tap anywhere posts the form where the script
  // doesn't run.
  return html`<!doctype html>
    <meta charset="utf-8" />
    <form method="POST" action="${url}">
      ${fields}
      <button style="position: fixed; inset: 0; width: 100%; height: 100%">Continue</button>
    </form>
    <script>
      HTMLFormElement.prototype.submit.call(document.forms[0]);
    </script>`.toString();
}
