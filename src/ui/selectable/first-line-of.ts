/** The first line of a label: what follows it explains the field and does not name it. */
export function firstLineOf(label: Element | null | undefined): string {
  const lines = Array.from(label?.childNodes ?? [])
    .filter(({ nodeType }) => nodeType !== Node.COMMENT_NODE)
    .map(({ textContent }) => textContent?.trim());
  return lines.find(Boolean)?.replace(/\s*:$/, '') ?? '';
}
