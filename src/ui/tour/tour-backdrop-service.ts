import { DOCUMENT, inject, Service } from '@angular/core';
import { DomEvents, equal } from '#util';
import { type BoxOrigin, type BoxSize, TourDocumentService } from '../geometry';
import { TourControlService } from './tour-control-service';
import { TourOptionsService } from './tour-options-service';
import type { TourStep } from './tour-step';

type Style = Partial<CSSStyleDeclaration>;
type Panes = Record<'container' | 'top' | 'middle' | 'left' | 'target', HTMLElement>;

interface Backdrop extends Panes {
  dimmed: HTMLElement[];
  isFixed: boolean;
  /** The target, in the viewport's coordinates if it is fixed, else in the document's. */
  box: BoxOrigin & BoxSize;
}

const RIGID: Style = { flexShrink: '0' };
const REST: Style = { flexGrow: '1' };
const FULL_FLEX: Style = { display: 'flex', width: '100%', height: '100%' };

/**
 * Dims the page around a step's target with four panes. The gap between them is covered too, so
 * the target shows but takes no click.
 */
@Service()
export class TourBackdropService {
  private readonly document = inject(DOCUMENT);
  private readonly control = inject(TourControlService);
  private readonly geometry = inject(TourDocumentService);
  private readonly options = inject(TourOptionsService);

  private shown?: Backdrop;

  draw(step: TourStep): void {
    const backdrop = this.build(step);
    this.remove();
    this.shown = backdrop;
    this.redraw();
    this.document.body.append(backdrop.container);
  }

  /** Lets the page show through while the tour moves on. The panes still take the clicks. */
  fadeIn(): void {
    if (!this.shown) return;
    for (const pane of [...this.shown.dimmed, this.shown.target]) pane.style.opacity = '0';
  }

  remove(): void {
    this.shown?.container.remove();
    this.shown = undefined;
  }

  /** Moves the gap to where the target stands at the window's present scroll position. */
  redraw(): void {
    if (!this.shown) return;
    const { top, middle, left, target, box, isFixed } = this.shown;
    const scroll = isFixed ? { x: 0, y: 0 } : this.geometry.getScrollOffsets();
    [top.style.height, middle.style.height] = gapAt(box.top - scroll.y, box.height);
    [left.style.width, target.style.width] = gapAt(box.left - scroll.x, box.width);
  }

  /** Measures the target again. */
  redrawTarget(step: TourStep | undefined): void {
    if (!this.shown || !step) return;
    this.shown = { ...this.shown, box: this.measure(step) };
    this.redraw();
  }

  hasTargetMoved(step: TourStep): boolean {
    return !equal(this.shown?.box, this.measure(step));
  }

  private measure({ element, isElementOrAncestorFixed }: TourStep) {
    return this.geometry.getElementBox(element, isElementOrAncestorFixed);
  }

  private build(step: TourStep): Backdrop {
    const opacity = step.backdropOpacity ?? this.options.getBackdropOpacity();
    const backgroundColor = `rgba(${this.options.getBackdropColor()}, ${opacity})`;
    const pane = (side: string, style: Style) => {
      const element = this.create(side, { ...style, backgroundColor });
      element.classList.add('tour-backdrop');
      if (this.options.isBackdropDismiss()) element.onclick = (event) => this.dismiss(event);
      return element;
    };
    const [top, left] = [pane('top', RIGID), pane('left', RIGID)];
    const [right, bottom] = [pane('right', REST), pane('bottom', REST)];
    // On a dark page the dimming alone hardly shows which element is meant.
    const outline = `2px solid ${this.options.getThemeBorderColor()}`;
    const target = this.create('target', { ...RIGID, outline });

    const row = this.create('middle-content', FULL_FLEX, [left, target, right]);
    const middle = this.create('middle-container', RIGID, [row]);
    const column: Style = { ...FULL_FLEX, position: 'relative', flexDirection: 'column' };
    const content = this.create('content', column, [top, middle, bottom]);
    const cover: Style = { position: 'fixed', inset: '0', zIndex: '1000', overflow: 'hidden' };
    const container = this.create('container', cover, [content]);
    container.id = `tour-backdrop-${step.name}`;
    return {
      ...{ container, top, middle, left, target },
      dimmed: [top, left, right, bottom],
      isFixed: step.isElementOrAncestorFixed,
      box: this.measure(step),
    };
  }

  private create(name: string, style: Style, children: HTMLElement[] = []): HTMLElement {
    const element = this.document.createElement('div');
    element.className = `tour-backdrop-${name}`;
    Object.assign(element.style, style);
    element.append(...children);
    return element;
  }

  private dismiss(event: Event): void {
    DomEvents.stopPropagation(event);
    this.control.close();
  }
}

/** The length of the pane before the gap, and that of the gap without what is off screen. */
function gapAt(start: number, length: number): [string, string] {
  return [`${Math.max(start, 0)}px`, `${Math.max(length + Math.min(start, 0), 0)}px`];
}
