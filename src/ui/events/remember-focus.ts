/** The element that has the focus, if any. An `ion-button` takes none; the button inside it does. */
export function focusedElement(document: Document): HTMLElement | null {
  let focused = document.activeElement;
  while (focused?.shadowRoot?.activeElement) focused = focused.shadowRoot.activeElement;
  return focused instanceof HTMLElement && focused !== document.body ? focused : null;
}

/** Returns a function that gives the focus back to the element that has it now. */
export function rememberFocus(document: Document): () => void {
  const focused = focusedElement(document);
  return () => focused?.focus({ preventScroll: true });
}
