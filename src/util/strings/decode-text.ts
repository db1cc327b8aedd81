/** How programs that don't save as Unicode write the alphabets of these languages. */
const LEGACY_ENCODINGS: Partial<Record<string, string>> = {
  ar: 'windows-1256',
  be: 'windows-1251',
  bg: 'windows-1251',
  el: 'windows-1253',
  he: 'windows-1255',
  ja: 'shift_jis',
  ko: 'euc-kr',
  ru: 'windows-1251',
  th: 'windows-874',
  uk: 'windows-1251',
  zh: 'gb18030',
  'zh-TW': 'big5',
};

/**
 * The text of a file, without its byte-order mark: UTF-16 where the mark says so, else UTF-8. Bytes
 * that are not valid UTF-8 are in the old encoding of a language that the user reads, else in
 * Windows-1252.
 */
export function decodeText(bytes: Uint8Array, languages = navigator.languages): string {
  const [first, second] = bytes;
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(bytes);
  const legacy = languages.flatMap(
    (tag) => LEGACY_ENCODINGS[tag] ?? LEGACY_ENCODINGS[tag.replace(/-.*/, '')] ?? [],
  );
  for (const encoding of ['utf-8', ...legacy]) {
    try {
      const text = new TextDecoder(encoding, { fatal: true }).decode(bytes);
      if (encoding === 'utf-8' || hasOwnWords(text)) return text;
    } catch {
      // The next encoding may fit.
    }
  }
  return new TextDecoder('windows-1252').decode(bytes);
}

/**
 * Whether the text has words of its script. Misread accents and signs of western texts stand alone or
 * beside Latin letters, as in "Jцtun", "Urza痴" and "Ђ5".
 */
function hasOwnWords(text: string): boolean {
  const foreign = (text.match(/[\p{L}\p{M}\p{Co}]+/gu) ?? []).filter((word) =>
    /\P{Script=Latin}/u.test(word),
  );
  const mixed = foreign.filter((word) => /[\p{Script=Latin}\p{Co}]/u.test(word));
  const own = foreign.filter((word) => /^(\p{Ideographic}|\P{Script=Latin}{2,})$/u.test(word));
  return own.length > 0 && own.length >= mixed.length;
}
