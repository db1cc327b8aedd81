import { DOCUMENT, inject, Service } from '@angular/core';

/** Every element below a root that might scroll; Ionic's content hides its own. */
function* scrollersIn(root: Element): Generator<Element> {
  for (const element of Array.from(root.querySelectorAll('*'))) {
    const inner = element.localName === 'ion-content' && element.shadowRoot;
    yield (inner && inner.querySelector('[part~=scroll]')) || element;
  }
}

function innermostFocused(element: Element): Element {
  const inner = element.shadowRoot?.activeElement;
  return inner ? innermostFocused(inner) : element;
}

/**
 * The browser forgets the scroll offsets and the focus of nodes that leave the document. This
 * keeps them until the nodes are on screen again, however many portals they pass on the way.
 */
@Service()
export class PlaceMemory {
  private readonly document = inject(DOCUMENT);
  private readonly offsets = new WeakMap<Element, { top: number; left: number }>();
  private readonly focused = new WeakMap<Element, Element>();
  private readonly scrolled = new WeakSet<EventTarget>();

  constructor() {
    this.watchScrolling(this.document);
  }

  /**
   * Notes what scrolls below a root, since reading the offset of any element would lay out the
   * page. Scroll events stay inside their shadow root, so each of these is watched by itself.
   */
  watchScrolling(root: Document | ShadowRoot): void {
    const note = ({ target }: Event) => void (target && this.scrolled.add(target));
    root.addEventListener('scroll', note, { capture: true, passive: true });
  }

  save(root: Element): void {
    if (!root.isConnected) return;
    for (const element of scrollersIn(root)) {
      if (!this.scrolled.has(element)) continue;
      const { scrollTop: top, scrollLeft: left } = element;
      if (top || left) this.offsets.set(element, { top, left });
    }
    const active = this.document.activeElement;
    if (active && root.contains(active)) this.focused.set(active, innermostFocused(active));
  }

  /** Puts back what is displayed by now; the rest waits for a later call. */
  restore(root: Element): void {
    if (!root.isConnected) return;
    for (const element of scrollersIn(root)) {
      this.restoreOffset(element);
      this.restoreFocus(element, root);
    }
  }

  private restoreOffset(element: Element): void {
    const offset = this.offsets.get(element);
    if (!offset || !element.clientHeight) return;
    this.offsets.delete(element);
    element.scrollTo({ ...offset, behavior: 'instant' });
  }

  private restoreFocus(element: Element, root: Element): void {
    const target = this.focused.get(element);
    if (!(target instanceof HTMLElement) || !target.getClientRects().length) return;
    this.focused.delete(element);
    // The body or the dialog around us holds the focus only for want of anything better.
    const isFree = this.document.activeElement?.contains(root) ?? true;
    if (isFree) target.focus({ preventScroll: true });
  }
}
