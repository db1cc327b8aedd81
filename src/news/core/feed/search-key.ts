/** A search text without surplus white space. Texts with the same key find the same articles. */
export function searchKey(text: string | undefined): string {
  return text?.replace(/\s+/g, ' ').trim() ?? '';
}
