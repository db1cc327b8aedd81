import { XxHash32 } from './xx-hash-32';

export interface DigestOptions {
  /** Records below this level are hashed as their JSON text; -1 sets no limit. */
  depth?: number;
  hasher?: (text: string, options: DigestOptions) => string;
}

export const ObjectDigest = {
  /**
   * Describes a value by its content, whatever the order of its keys. The server computes the same
   * digest of a binder, so no detail here can change. Fails on a field that JSON can't write.
   */
  async digest(value: unknown, options: DigestOptions = {}): Promise<string> {
    const { depth = -1, hasher = runningHasher() } = options;

    const reduce = (part: unknown, level: number): string => {
      if (Array.isArray(part)) return part.map((item) => reduce(item, level + 1)).join(',');
      if (typeof part !== 'object' || part === null || (depth >= 0 && level > depth)) {
        return hasher(JSON.stringify(part), options);
      }
      const keys = Object.keys(part).sort();
      const fields = keys.map((key) => reduce((part as Record<string, unknown>)[key], level + 1));
      return hasher(JSON.stringify(keys) + fields.join(''), options);
    };
    return reduce(value, 0);
  },
};

function runningHasher(): (text: string | undefined) => string {
  const hash = new XxHash32();
  return (text) => {
    if (text === undefined) throw new TypeError('A value without a JSON text has no digest.');
    return hash.update(text).digest().toString(16);
  };
}
