/*
 * Keeps files in a map under normalized keys and has no tree of folders. A folder exists if
 * `mkdir` named it or if some file's key lies below it, which `stat` checks on behalf of `readdir`
 * and `rmdir` too. Reading, writing and deleting work on the map directly.
 */
import type { FilePlace, FileRecord, FilesystemPlugin } from '../device';

/**
 * Makes different spellings of a place equal: "/a//b.txt" without a directory becomes
 * "DOCUMENTS/a/b.txt". An empty path gives the directory alone.
 */
const keyOf = ({ directory = 'DOCUMENTS', path }: FilePlace) =>
  [directory, ...path.split('/').filter(Boolean)].join('/');

/** A file system in memory. Like the real one, it fails for what isn't there. */
export class TestFilesystem implements FilesystemPlugin {
  /** Contents by "DIRECTORY/path". */
  readonly files = new Map<string, string>();
  private readonly folders = new Set<string>();

  async checkPermissions() {
    return { publicStorage: 'granted' };
  }

  async readFile(place: FilePlace): Promise<{ data: string }> {
    const data = this.files.get(keyOf(place));
    if (data === undefined) throw new Error('File does not exist.');
    return { data };
  }

  /**
   * Replaces an existing file, and needs no folder to be made first.
   */
  async writeFile(options: Parameters<FilesystemPlugin['writeFile']>[0]) {
    this.files.set(keyOf(options), options.data);
    return { uri: `file:///${keyOf(options)}` };
  }

  async deleteFile(place: FilePlace): Promise<void> {
    if (!this.files.delete(keyOf(place))) throw new Error('File does not exist.');
  }

  async stat(place: FilePlace): Promise<FileRecord> {
    const key = keyOf(place);
    const exists = this.files.has(key) || this.folders.has(key) || this.keysIn(key).length > 0;
    if (!exists) throw new Error('Entry does not exist.');
    return this.recordOf(key);
  }

  async mkdir(place: FilePlace): Promise<void> {
    this.folders.add(keyOf(place));
  }

  async rmdir(place: FilePlace): Promise<void> {
    // Called for its error alone: a folder that isn't there must fail.
    await this.stat(place);
    this.folders.delete(keyOf(place));
    for (const key of this.keysIn(keyOf(place))) this.files.delete(key);
  }

  async readdir(place: FilePlace) {
    await this.stat(place);
    const folder = keyOf(place);
    // The 1 skips the slash: "DOCUMENTS/a" has 11 characters, so "DOCUMENTS/a/b.txt" is cut at 12
    // and leaves "b.txt".
    const named = (key: string) => ({ ...this.recordOf(key), name: key.slice(folder.length + 1) });
    return { files: this.keysIn(folder).map(named) };
  }

  private keysIn(folder: string): string[] {
    // The slash keeps "DOCUMENTS/ab.txt" out of the folder "DOCUMENTS/a".
    return [...this.files.keys()].filter((key) => key.startsWith(`${folder}/`));
  }

  private recordOf(key: string): FileRecord {
    const size = this.files.get(key)?.length;
    // Compared with undefined, since an empty file has size 0 and is still a file.
    const type = size === undefined ? 'directory' : 'file';
    return { type, size: size ?? 0, mtime: 0, uri: `file:///${key}` };
  }
}
