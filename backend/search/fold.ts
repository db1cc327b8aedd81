/** The form in which texts are compared: without case, accents or typographic quotes. */
export function fold(text: string): string {
  const lower = text.toLowerCase();
  if (!/[\u00c0-\u036f\u2018-\u201d\u2212]/.test(lower)) return lower;
  return lower
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[‘’]/g, "'")
    .replace(/[“”]/g, '"')
    .replaceAll('−', '-')
    .replaceAll('æ', 'ae');
}
