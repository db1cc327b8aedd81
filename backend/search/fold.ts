/** The letters that Unicode doesn't take apart into a plain one and its accent. */
const PLAIN: Record<string, string> = {
  æ: 'ae',
  ð: 'd',
  đ: 'd',
  ı: 'i',
  ł: 'l',
  ø: 'o',
  œ: 'oe',
  ß: 'ss',
  þ: 'th',
};

/** The form in which texts are compared: without case, accents or typographic quotes. */
export function fold(text: string): string {
  const lower = text.toLowerCase();
  if (!/[\u00b4\u00c0-\u036f\u1e00-\u1eff\u2018-\u201d\u2212]/.test(lower)) return lower;
  return lower
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[‘’´]/g, "'")
    .replace(/[“”]/g, '"')
    .replaceAll('−', '-')
    .replace(/[æðđıłøœßþ]/g, (letter) => PLAIN[letter] ?? letter);
}

/** The form in which a part of a text is looked for: people leave apostrophes out. */
export function foldLoosely(text: string): string {
  return fold(text).replaceAll("'", '');
}
