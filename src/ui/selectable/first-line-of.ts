/** The first line of a label: what follows it explains the field and does not name it. */
export function firstLineOf(label: Element | null | undefined): string {
  if (!label) return '';
  // Ionic's labels report no `childNodes` until they have been drawn; a walker sees them.
  const children = document.createTreeWalker(label, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT);
  for (let child = children.firstChild(); child; child = children.nextSibling()) {
    const line = child.textContent?.trim();
    if (line) return line.replace(/\s*:$/, '');
  }
  return '';
}
