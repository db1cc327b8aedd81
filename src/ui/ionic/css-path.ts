/** A selector that leads to an element, for error messages. */
export function cssPath(element: Element): string {
  const steps: string[] = [];
  // The topmost element is left out. A third p among its siblings gives p:nth-of-type(3), a first
  // one just p, and an id replaces either.
  for (let node = element; node.parentElement; node = node.parentElement) {
    const siblings = [...node.parentElement.children].filter((e) => e.localName === node.localName);
    const position = siblings.indexOf(node) + 1;
    const tag = CSS.escape(node.localName) + (position > 1 ? `:nth-of-type(${position})` : '');
    steps.unshift(node.id ? `#${CSS.escape(node.id)}` : tag);
  }
  return steps.join(' > ');
}
