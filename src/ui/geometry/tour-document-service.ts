import { DestroyRef, inject, Service } from '@angular/core';
import { DomRefService } from '../chrome';

/** How far below the top an element ends when it is scrolled into view, in pixels. */
const SCROLL_MARGIN = 150;

export const ElementVisibility = { OUTSIDE: 1, COVERED: 2, VISIBLE: 3 } as const;
export type ElementVisibility = (typeof ElementVisibility)[keyof typeof ElementVisibility];

function scrolls(element: Element): boolean {
  const { overflow, overflowX, overflowY } = getComputedStyle(element);
  return /auto|scroll|overlay/.test(overflow + overflowY + overflowX);
}

/** Says where elements are, what scrolls them and what covers them. */
@Service()
export class TourDocumentService {
  private readonly document = inject(DomRefService).getNativeDocument();
  private readonly window = inject(DomRefService).getNativeWindow();
  private height = 0;
  private width = 0;

  constructor() {
    this.document.elementsFromPoint ??= (x, y) => this.elementsFromPoint(x, y);

    const forgetSize = () => (this.height = this.width = 0);
    this.window.addEventListener('resize', forgetSize);
    inject(DestroyRef).onDestroy(() => this.window.removeEventListener('resize', forgetSize));
  }

  getElementFixedTop(element: Element): number {
    return element.getBoundingClientRect().top;
  }

  getElementFixedLeft(element: Element): number {
    return element.getBoundingClientRect().left;
  }

  getElementAbsoluteTop(element: Element): number {
    return this.getElementFixedTop(element) + this.getScrollOffsets().y;
  }

  getElementAbsoluteLeft(element: Element): number {
    return this.getElementFixedLeft(element) + this.getScrollOffsets().x;
  }

  /** The element's box, in the viewport's coordinates when `fixed`, else in the document's. */
  getElementBox(element: Element, fixed: boolean) {
    const { left, top, width, height } = element.getBoundingClientRect();
    const { x, y } = fixed ? { x: 0, y: 0 } : this.getScrollOffsets();
    return { left: left + x, top: top + y, width, height };
  }

  getScrollOffsets(): { x: number; y: number } {
    return { x: this.window.scrollX, y: this.window.scrollY };
  }

  setDocumentHeight(): void {
    this.height = this.measure('Height');
  }

  setDocumentWidth(): void {
    this.width = this.measure('Width');
  }

  getDocumentHeight(): number {
    return (this.height ||= this.measure('Height'));
  }

  getDocumentWidth(): number {
    return (this.width ||= this.measure('Width'));
  }

  /** The nearest element that scrolls this one, which may be itself; else the body. */
  getFirstScrollableParent(element: Element | null | undefined): Element {
    const { body } = this.document;
    for (let node = element; node && node !== body; node = node.parentElement) {
      if (scrolls(node)) return node;
      const inner = node.shadowRoot?.querySelector('.inner-scroll');
      if (inner && scrolls(inner)) return inner;
    }
    return body;
  }

  isParentScrollable(element: Element): boolean {
    return this.getFirstScrollableParent(element) !== this.document.body;
  }

  /** Looks at two opposite corners, through all elements that have `keyword` in a class. */
  isElementBeyondOthers(element: Element, keyword: string): ElementVisibility {
    const { left, top, width, height } = element.getBoundingClientRect();
    const stacks = [
      this.document.elementsFromPoint(left, top),
      this.document.elementsFromPoint(left + width - 1, top + height - 1),
    ];
    if (stacks.every((stack) => !stack.length)) return ElementVisibility.OUTSIDE;
    return stacks.every((stack) => this.getFirstElementWithoutKeyword(stack, keyword) === element)
      ? ElementVisibility.VISIBLE
      : ElementVisibility.COVERED;
  }

  scrollIntoView(element: Element, fixed: boolean): void {
    const parent = this.getFirstScrollableParent(element);
    const top =
      parent === this.document.body
        ? this.getElementBox(element, fixed).top
        : parent.scrollTop + this.getElementFixedTop(element) - this.getElementFixedTop(parent);
    this.scroll(parent, top - SCROLL_MARGIN);
  }

  scrollToTheTop(element: Element): void {
    this.scroll(this.getFirstScrollableParent(element), 0);
  }

  scrollToTheBottom(element: Element): void {
    const parent = this.getFirstScrollableParent(element);
    const visible = parent === this.document.body ? 0 : parent.clientHeight;
    this.scroll(parent, parent.scrollHeight - visible);
  }

  /** The elements at a point of the viewport, topmost first, where the browser cannot list them. */
  elementsFromPoint(x: number, y: number): Element[] {
    const pointerEvents = new Map<HTMLElement, string>();
    try {
      for (;;) {
        // SVG elements, the only others on our pages, have an inline style as well.
        const element = this.document.elementFromPoint(x, y) as HTMLElement | null;
        if (!element || pointerEvents.has(element)) break;
        pointerEvents.set(element, element.style.pointerEvents);
        element.style.pointerEvents = 'none';
      }
    } catch {
      // After a failure, the elements found so far are the result.
    }
    pointerEvents.forEach((value, element) => (element.style.pointerEvents = value));
    return [...pointerEvents.keys()];
  }

  /** Takes the leading elements that have `keyword` in a class off the list and gives the next. */
  getFirstElementWithoutKeyword(elements: Element[], keyword: string): Element | undefined {
    while (elements[0]?.classList.toString().includes(keyword)) elements.shift();
    return elements[0];
  }

  private scroll(parent: Element, top: number): void {
    if (parent === this.document.body) this.window.scrollTo(0, top);
    else parent.scrollTop = top;
  }

  private measure(axis: 'Height' | 'Width'): number {
    return Math.max(
      ...[this.document.body, this.document.documentElement].flatMap((element) => [
        element[`scroll${axis}`],
        element[`offset${axis}`],
        element[`client${axis}`],
      ]),
    );
  }
}
