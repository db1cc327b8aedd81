/*
 * Declares the tokens for what a browser allows only in answer to a tap: choosing files, the
 * clipboard and sharing. `tapPlugin` gives the native plugin inside Capacitor and the web version
 * elsewhere. The web classes are imported statically, so no script has to arrive between the tap
 * and the call.
 */
import { tapPlugin } from './device-plugin';
import { WebClipboard } from './web-clipboard';
import { WebFilePicker } from './web-file-picker';

export interface FilePickerOptions {
  types?: string[];
  /**
   * `WebFilePicker` only tells 1 from the rest: with 3 the user can still choose any number of
   * files.
   */
  limit?: number;
  readData?: boolean;
}

export interface PickedFile {
  name: string;
  /** Base64, from the phone shells. */
  data?: string;
  /** From a browser. */
  blob?: Blob;
}

/** `pickFiles` fails with "pickFiles canceled." when the user chooses nothing. */
export interface FilePickerPlugin {
  pickFiles(options: FilePickerOptions): Promise<{ files: PickedFile[] }>;
}

export const FILE_PICKER_PLUGIN = tapPlugin<FilePickerPlugin>(
  'FilePicker',
  () => import('@capawesome/capacitor-file-picker'),
  () => new WebFilePicker(),
);

/**
 * In a browser one field wins: `string` before `url`, and `image` only when both are absent.
 */
export interface ClipboardEntry {
  string?: string;
  /** A data URL, or its promise while it is being made: Safari takes nothing after the tap. */
  image?: string | Promise<string>;
  url?: string;
  label?: string;
}

export interface ClipboardPlugin {
  write(entry: ClipboardEntry): Promise<void>;
  read(): Promise<{ value: string }>;
}

export const CLIPBOARD_PLUGIN = tapPlugin<ClipboardPlugin>(
  'Clipboard',
  async () => {
    const { Clipboard } = await import('@capacitor/clipboard');
    // The native plugin takes a finished string, so a promised image is awaited first. The phone
    // shells can wait; `WebClipboard` passes the promise on instead.
    const write = async ({ image, ...entry }: ClipboardEntry) =>
      Clipboard.write({ ...entry, image: await image });
    // The record repeats the name 'Clipboard' because `lazyPlugin` looks the plugin up under it.
    return { Clipboard: { write, read: () => Clipboard.read() } };
  },
  () => new WebClipboard(),
);

export interface SharedContent {
  title?: string;
  text?: string;
  url?: string;
  files?: string[];
  dialogTitle?: string;
}

export interface SharePlugin {
  canShare(): Promise<{ value: boolean }>;
  share(content: SharedContent): Promise<{ activityType?: string }>;
}

export const SHARE_PLUGIN = tapPlugin<SharePlugin>(
  'Share',
  () => import('@capacitor/share'),
  () => ({
    canShare: async () => ({ value: 'share' in navigator }),
    // Drops `files` and `dialogTitle`. Rejects if the browser can't share or the user closes the
    // dialog.
    async share({ title, text, url }) {
      await navigator.share({ title, text, url });
      return {};
    },
  }),
);
