import { devicePlugin, shellPlugin } from './device-plugin';

export type DeviceDirectory = 'CACHE' | 'DATA' | 'DOCUMENTS' | 'EXTERNAL' | 'LIBRARY';

export interface FilePlace {
  path: string;
  directory?: DeviceDirectory;
}

export interface FileRecord {
  type: 'file' | 'directory';
  size: number;
  mtime: number;
  uri: string;
}

/** Data without an encoding is Base64. */
export interface FilesystemPlugin {
  readFile(options: FilePlace & { encoding?: 'utf8' }): Promise<{ data: string }>;
  writeFile(
    options: FilePlace & { data: string; encoding?: 'utf8'; recursive?: boolean },
  ): Promise<{ uri: string }>;
  deleteFile(options: FilePlace): Promise<void>;
  stat(options: FilePlace): Promise<FileRecord>;
  mkdir(options: FilePlace & { recursive?: boolean }): Promise<void>;
  rmdir(options: FilePlace & { recursive?: boolean }): Promise<void>;
  readdir(options: FilePlace): Promise<{ files: (FileRecord & { name: string })[] }>;
  checkPermissions(): Promise<{ publicStorage: string }>;
}

export const FILESYSTEM_PLUGIN = devicePlugin<FilesystemPlugin>(
  'Filesystem',
  () => import('@capacitor/filesystem'),
);

export interface FileOpenerPlugin {
  open(options: { filePath: string; contentType?: string }): Promise<void>;
}

export const FILE_OPENER_PLUGIN = shellPlugin<FileOpenerPlugin>('FileOpener');

/** `pickFiles` fails with "pickFiles canceled." when the user chooses nothing. */
export interface FilePickerPlugin {
  pickFiles(options: {
    types?: string[];
    limit?: number;
    readData?: boolean;
  }): Promise<{ files: { name: string; /** Base64. */ data?: string }[] }>;
}

export const FILE_PICKER_PLUGIN = devicePlugin<FilePickerPlugin>(
  'FilePicker',
  () => import('@capawesome/capacitor-file-picker'),
);

export interface ClipboardEntry {
  string?: string;
  image?: string;
  url?: string;
  label?: string;
}

export interface ClipboardPlugin {
  write(entry: ClipboardEntry): Promise<void>;
  read(): Promise<{ value: string; type: string }>;
}

export const CLIPBOARD_PLUGIN = devicePlugin<ClipboardPlugin>(
  'Clipboard',
  () => import('@capacitor/clipboard'),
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

export const SHARE_PLUGIN = devicePlugin<SharePlugin>('Share', () => import('@capacitor/share'));
