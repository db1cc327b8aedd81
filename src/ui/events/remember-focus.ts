/** Returns a function that gives the focus back to the element that has it now. */
export function rememberFocus(document: Document): () => void {
  let focused = document.activeElement;
  // An `ion-button` takes no focus itself; the button in its shadow root does.
  while (focused?.shadowRoot?.activeElement) focused = focused.shadowRoot.activeElement;
  return () => {
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  };
}
