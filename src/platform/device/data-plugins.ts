/*
 * Declares the tokens for reading, writing and opening files on the device. The filesystem comes
 * from its package, while the opener exists just in the native shell, so its calls reject in a
 * browser.
 */
import { devicePlugin, shellPlugin } from './device-plugin';

export type DeviceDirectory = 'CACHE' | 'DATA' | 'DOCUMENTS' | 'EXTERNAL' | 'LIBRARY';

export interface FilePlace {
  path: string;
  /**
   * Without it, `path` has to be a full file URI instead of a path inside a known directory.
   */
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
  /**
   * Fails when the parent directory is missing, unless `recursive` is set. Text needs `encoding:
   * 'utf8'`, or it is taken for Base64.
   */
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
