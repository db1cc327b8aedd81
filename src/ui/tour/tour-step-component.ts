/*
 * Shows one tour step and works out the size and place of its box from measurements of the DOM.
 * Title and text streams feed signals from `ngOnInit` on; once the view exists, the box is sized,
 * placed by `redraw` and given the focus. Later calls of `redraw`, after a resize, a new text or a
 * moved target, measure afresh and replace the `size` and `placement` signals. Arrow keys go to
 * the shared control service, which leads to the next or previous step.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  type AfterViewInit,
  Component,
  computed,
  DestroyRef,
  DOCUMENT,
  type ElementRef,
  inject,
  input,
  type OnInit,
  signal,
  viewChild,
  type WritableSignal,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { fromEvent, type Observable } from 'rxjs';
import { DomEvents } from '#util';
import { DomRefService } from '../chrome';
import { ScopedTimer } from '../events';
import {
  type BoxSize,
  type Placement,
  placeBox,
  TOUR_BOX_PLACEMENT,
  TourDocumentService,
  TourEventListenerService,
} from '../geometry';
import { KeepFocusDirective } from './keep-focus-directive';
import { TourArrowComponent } from './tour-arrow-component';
import { tourBoxSize } from './tour-box-size';
import { TourButtonComponent } from './tour-button-component';
import { TourCloseButtonComponent } from './tour-close-button-component';
import { TourControlService } from './tour-control-service';
import { TourLogger } from './tour-logger';
import { TourOptionsService } from './tour-options-service';
import type { TourStep, TourStepConfig } from './tour-step';
import { TourStepsContainerService } from './tour-steps-container-service';
import { TourTemplatesService } from './tour-templates-service';

type Text = string | null | undefined;

/** The box beside a step's target: title, text, counter and buttons. It places itself. */
@Component({
  selector: 'tour-step',
  imports: [
    KeepFocusDirective,
    NgTemplateOutlet,
    TourArrowComponent,
    TourButtonComponent,
    TourCloseButtonComponent,
  ],
  templateUrl: './tour-step-component.html',
  styleUrl: './tour-step-component.css',
})
export class TourStepComponent implements OnInit, AfterViewInit {
  private readonly document = inject(DOCUMENT);
  /**
   * `takeUntilDestroyed` finds this by itself only in an injection context, such as the
   * constructor. `follow` is called from `ngOnInit`, so it has to pass it on.
   */
  private readonly life = inject(DestroyRef);
  private readonly geometry = inject(TourDocumentService);
  private readonly logger = inject(TourLogger);
  private readonly steps = inject(TourStepsContainerService);
  protected readonly control = inject(TourControlService);
  protected readonly options = inject(TourOptionsService);
  protected readonly templates = inject(TourTemplatesService);

  readonly step = input.required<TourStep>();
  readonly config = input<TourStepConfig>();

  private readonly container = viewChild.required<ElementRef<HTMLElement>>('container');
  private readonly focusKeeper = viewChild.required(KeepFocusDirective);
  private readonly redrawTimer = new ScopedTimer();

  /**
   * Holds a provisional 200 × 200 until the first `redraw` stores the measured size. The step
   * service reads the height right after drawing, to keep the box in the window.
   */
  readonly size = signal<BoxSize>({ width: 200, height: 200 });
  protected readonly placement = signal<Placement | undefined>(undefined);
  /**
   * A centred box isn't tied to the place of its target, so it is fixed even when the target
   * scrolls with the page.
   */
  protected readonly isFixed = computed(
    () => this.step().isElementOrAncestorFixed || this.placement()?.position === 'center',
  );

  protected readonly title = signal<Text>(undefined);
  protected readonly text = signal<Text>(undefined);
  /**
   * The custom texts are fetched once, when the box is created, so the options must be set before
   * that. Each signal is undefined until its stream emits, unless the stream does so at once.
   */
  protected readonly prevText = toSignal(this.options.getCustomTexts().prev);
  protected readonly nextText = toSignal(this.options.getCustomTexts().next);
  protected readonly doneText = toSignal(this.options.getCustomTexts().done);
  protected readonly counter = computed(() => ({
    step: this.steps.getStepNumber(this.step().name),
    total: this.steps.getStepsCount(),
  }));

  constructor() {
    inject(TourEventListenerService)
      .resizeEvent.pipe(takeUntilDestroyed())
      .subscribe(() => this.redraw());
    // Captured on the window, where a running tour stops every key press.
    fromEvent<KeyboardEvent>(inject(DomRefService).getNativeWindow(), 'keydown', { capture: true })
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.onKey(event));
  }

  ngOnInit(): void {
    this.follow(this.step().title, this.config()?.title, this.title);
    this.follow(this.step().text, this.config()?.text, this.text);
  }

  ngAfterViewInit(): void {
    const { style } = this.container().nativeElement;
    if (this.isCustomized()) {
      style.maxWidth = '90vw';
    } else {
      // The natural size has to be measured before any style is set, as the new size is derived
      // from it. In the spec a box of 150 × 100 becomes 200 wide and 165.02 high.
      const { width, height } = tourBoxSize(this.measure());
      style.width = `${width}px`;
      // A minimum, so that a long text in a large font isn't cut off.
      style.minHeight = `${height}px`;
    }
    // Comes after the styles, since it measures the box again and must place it by its final size.
    this.redraw();
    this.focusKeeper().focus();
  }

  /**
   * In a tour of one step this and `isLastStep` are both true, so neither arrow key leaves the
   * step.
   */
  isFirstStep(): boolean {
    return this.counter().step === 1;
  }

  isLastStep(): boolean {
    return this.counter().step === this.counter().total;
  }

  /** Measures box and target, and places the box, beginning with the side that it is on. */
  redraw(): void {
    const { name, position } = this.step();
    const box = this.measure();
    const page = {
      width: this.document.body.clientWidth,
      height: this.geometry.getDocumentHeight(),
    };
    const scene = { target: this.targetWithin(page), box, page };
    // `topFailed` carries a result of the previous placement into this one; on the first draw
    // there is none. A centred result isn't stored as the step's position, so it doesn't replace
    // the wanted side. The warning is left out when the centre was asked for.
    const placement = placeBox(position, scene, TOUR_BOX_PLACEMENT, this.placement()?.topFailed);
    if (placement.position !== 'center') this.steps.updatePosition(name, placement.position);
    else if (position !== 'center') {
      this.logger.warn('No step positions found for this step. The step will be centered.');
    }
    // This measurement also limits the place below. On a page 1000 wide, a box of 200 gets a left
    // of at most 800. A box wider than the page gets 0, because `Math.max` is applied last, so its
    // beginning stays on the page.
    this.size.set(box);
    // A side counts as free when the arrow fits, which is a little less than the gap to the target.
    this.placement.set({
      ...placement,
      left: Math.max(0, Math.min(placement.left, page.width - box.width)),
      top: Math.max(0, Math.min(placement.top, page.height - box.height)),
    });
  }

  protected canGoBack(): boolean {
    return this.options.isPrevButtonVisible() && !this.isFirstStep();
  }

  /**
   * Left obeys the same rule as the previous button, so hiding that button also disables the key.
   * The step service ignores both directions while no step is showing.
   */
  private onKey(event: KeyboardEvent): void {
    if (event.key === 'ArrowUp' || event.key === 'ArrowDown') DomEvents.stopPropagation(event);
    else if (event.key === 'ArrowLeft' && this.canGoBack()) this.control.prev();
    else if (event.key === 'ArrowRight' && !this.isLastStep()) this.control.next();
  }

  private follow(texts$: Observable<Text>, fixed: Text, shown: WritableSignal<Text>): void {
    texts$.pipe(takeUntilDestroyed(this.life)).subscribe((text) => {
      // A non-empty text from the configuration wins over the stream, but it too appears only once
      // the stream emits. An empty one falls back to the stream's text.
      shown.set(fixed || text);
      // Calling `redraw` directly would fail during `ngOnInit`, when the container can't be
      // queried yet. Later the delay gives the new text a chance to be rendered before it is
      // measured.
      if (typeof shown() === 'string') this.redrawTimer.start(0, () => this.redraw());
    });
  }

  /**
   * One custom template is enough to leave the size to the content, with only the width limited.
   */
  private isCustomized(): boolean {
    const { templates } = this;
    return [
      this.step().stepContent,
      templates.getPrevButton(),
      templates.getNextButton(),
      templates.getDoneButton(),
      templates.getCounter(),
    ].some(Boolean);
  }

  private measure(): BoxSize {
    const { width, height } = this.container().nativeElement.getBoundingClientRect();
    return { width, height };
  }

  /** A list may reach far below the page's edge; the arrow is to point at the part that shows. */
  private targetWithin(page: BoxSize) {
    // On a page 800 high, a target at 700 with a height of 600 is cut to a height of 100. One at
    // -10 with a height of 40 becomes 30 high at 0. A target wholly outside gets a height of 0,
    // never a negative one. Left and width stay as measured.
    const { element, isElementOrAncestorFixed } = this.step();
    const target = this.geometry.getElementBox(element, isElementOrAncestorFixed);
    const top = Math.max(target.top, 0);
    const bottom = Math.min(target.top + target.height, page.height);
    return { ...target, top, height: Math.max(bottom - top, 0) };
  }
}
