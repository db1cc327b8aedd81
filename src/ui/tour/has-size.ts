/** False for an element that is hidden, such as one in a closed menu, or out of the document. */
export function hasSize(element: Element): boolean {
  const { width, height } = element.getBoundingClientRect();
  return width > 0 && height > 0;
}
