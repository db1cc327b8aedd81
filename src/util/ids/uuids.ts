import { type Edited, editText, type MaybeText } from '../strings/maybe-text';

/** Stands where an identifier must be present but names nothing. */
export const NIL_UUID = '00000000-0000-0000-0000-000000000000';

export const Uuids = {
  generateUUID(): string {
    // Pages served without TLS, as on a home network, have no `randomUUID`.
    if (typeof crypto.randomUUID === 'function') return crypto.randomUUID();
    const random = crypto.getRandomValues(new Uint8Array(36));
    return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place, index: number) => {
      const digit = (random[index] ?? 0) % 16;
      return (place === 'x' ? digit : (digit & 3) | 8).toString(16);
    });
  },

  /** Tells ids from codes and names by their shape alone; the digits are not checked. */
  isUUID(value: unknown): boolean {
    return !!value && /^[^-]{8}-[^-]{4}-4[^-]{3}-[^-]{4}-[^-]{12}$/.test(String(value).trim());
  },

  isCompressedUUID(value: unknown): boolean {
    return !!value && /^[^-]{12}4[^-]{19}$/.test(String(value).trim());
  },

  compressUUID<T extends MaybeText>(text: T): Edited<T> {
    return editText(text, (uuid) => uuid.replaceAll('-', ''));
  },

  decompressUUID<T extends MaybeText>(text: T): Edited<T> {
    return editText(text, (compressed) =>
      compressed.replace(/^(\S{8})(\S{4})(\S{4})(\S{4})(\S{12})$/, '$1-$2-$3-$4-$5'),
    );
  },
};
