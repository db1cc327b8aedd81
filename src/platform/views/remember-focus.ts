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

/**
 * Ionic scrolls back to what had the focus before an overlay, though the page may have been scrolled
 * on since. It leaves the focus to us where the new overlay passes through here.
 */
export async function returningFocusInPlace<
  Overlay extends Pick<HTMLIonModalElement, 'onDidDismiss' | 'present'>,
>(creation: Promise<Overlay>): Promise<Overlay> {
  const overlay = await creation;
  const present = overlay.present.bind(overlay);
  // Not before: a menu that is closing may still have the focus while a modal is created.
  overlay.present = () => {
    const restore = rememberFocus(document);
    void overlay.onDidDismiss().then(() => focusedElement(document) ?? restore());
    return present();
  };
  return overlay;
}
