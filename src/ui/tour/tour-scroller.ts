import { inject, Service } from '@angular/core';
import { DomRefService } from '../chrome';
import {
  type BoxPosition,
  ElementVisibility,
  TOUR_ARROW_SIZE,
  TOUR_DISTANCE_FROM_TARGET,
  TourDocumentService,
} from '../geometry';
import type { TourStep } from './tour-step';

/** Every element of the backdrop has this word in a class, and so covers nothing. */
const SEE_THROUGH = 'backdrop';
/** Box and target end this far above the window's lower edge, in pixels. */
const BOTTOM_MARGIN = 20;
/** Of a tall target, this share of the window's height is enough to see. */
const TALL_SHARE = 0.5;

/** Scrolls a step's target and its box into view. */
@Service()
export class TourScroller {
  private readonly document = inject(DomRefService).getNativeDocument();
  private readonly window = inject(DomRefService).getNativeWindow();
  private readonly geometry = inject(TourDocumentService);

  /** Tries the top and the bottom first, where no sticky header or footer lies over the content. */
  scrollIfElementBeyondOtherElements({ element, isElementOrAncestorFixed }: TourStep): void {
    const { geometry } = this;
    const is = (visibility: ElementVisibility) => this.visibilityOf(element) === visibility;
    if (is(ElementVisibility.COVERED)) geometry.scrollToTheTop(element);
    if (is(ElementVisibility.COVERED)) geometry.scrollToTheBottom(element);
    if (is(ElementVisibility.VISIBLE) || !geometry.isParentScrollable(element)) return;
    geometry.scrollIntoView(element, isElementOrAncestorFixed);
    if (is(ElementVisibility.OUTSIDE)) element.scrollIntoView();
  }

  /** Scrolls the window itself, on a page that is taller than it. */
  keepInWindow({ element, position = 'bottom' }: TourStep, boxHeight: number): void {
    const [highest, lowest] = this.spanOf(element, position, boxHeight);
    const below = lowest - (this.window.scrollY + this.window.innerHeight - BOTTOM_MARGIN);
    if (below > 0) this.window.scrollBy(0, below);
    const above = this.window.scrollY - highest;
    if (above > 0) this.window.scrollBy(0, -above);
  }

  reset(): void {
    this.window.scrollTo(0, 0);
  }

  /** From the highest to the lowest point of target and box together, in the document. */
  private spanOf(element: Element, position: BoxPosition, boxHeight: number): [number, number] {
    const { top, height } = this.geometry.getElementBox(element, false);
    const reach = boxHeight + TOUR_ARROW_SIZE + TOUR_DISTANCE_FROM_TARGET;
    const overhang = Math.max(0, (boxHeight - height) / 2);
    const middle = this.geometry.getDocumentHeight() - boxHeight / 2;
    switch (position) {
      case 'top':
        return [top - reach, top + height];
      case 'bottom':
        return [top, top + height + reach];
      case 'center':
        return [middle, middle];
      default:
        return [top - overhang, top + height + overhang];
    }
  }

  /** The test of the corners alone takes a round corner or a child for a cover. */
  private visibilityOf(element: Element): ElementVisibility {
    const { left, top, width, height } = element.getBoundingClientRect();
    const showsAt = (y: number) => {
      const stack = this.document.elementsFromPoint(left + width / 2, y);
      return element.contains(
        this.geometry.getFirstElementWithoutKeyword(stack, SEE_THROUGH) ?? null,
      );
    };
    const needed = Math.min(height, this.window.innerHeight * TALL_SHARE);
    return showsAt(top + 2) && showsAt(top + needed - 2)
      ? ElementVisibility.VISIBLE
      : this.geometry.isElementBeyondOthers(element, SEE_THROUGH);
  }
}
