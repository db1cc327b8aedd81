/** Whether the element stays where it is when the document scrolls. */
export function isElementOrAncestorFixed(element: Element): boolean {
  for (let node: Element | null = element; node; node = node.parentElement) {
    if (getComputedStyle(node).position === 'fixed') return true;
  }
  return false;
}
