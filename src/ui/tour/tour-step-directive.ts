/*
 * Turns an element into an anchor that a tour can look up by name. After its view is ready, the
 * directive hands its templates to a shared service and joins the shared set of anchors, which it
 * leaves when destroyed. `createStep` then copies the current inputs into a plain step object,
 * while title and text stay live as streams.
 */
import {
  type AfterViewInit,
  Directive,
  effect,
  ElementRef,
  EventEmitter,
  inject,
  input,
  type OnDestroy,
  Output,
  type Signal,
  type TemplateRef,
} from '@angular/core';
import { isObservable, type Observable, of, ReplaySubject } from 'rxjs';
import { type BoxPosition, isElementOrAncestorFixed } from '../geometry';
import { type TourAnchor, TourAnchors } from './tour-anchors';
import { NAMELESS_STEP_MESSAGE, TourConfigError } from './tour-errors';
import type { TourText } from './tour-options';
import type { TourHook, TourStep } from './tour-step';
import { TourTemplatesService } from './tour-templates-service';

/**
 * Must be called in an injection context, because of `effect`. The buffer of one gives a box that
 * subscribes late the latest text at once. When the input changes, the cleanup drops the old
 * source, so it can't overwrite the new text. An unset input emits undefined, which lets the box
 * show its configured text. The completion of a source isn't passed on.
 */
function latestText(source: Signal<TourText>): Observable<string | null | undefined> {
  const latest = new ReplaySubject<string | null | undefined>(1);
  effect((onCleanup) => {
    const text = source();
    const following = (isObservable(text) ? text : of(text)).subscribe((now) => latest.next(now));
    onCleanup(() => following.unsubscribe());
  });
  return latest;
}

/** Marks its element as the place of the tour step of that name. */
@Directive({ selector: 'tourStep, [tourStep]' })
export class TourStepDirective implements TourAnchor, AfterViewInit, OnDestroy {
  private readonly anchors = inject(TourAnchors);
  private readonly templates = inject(TourTemplatesService);
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly name = input('', { alias: 'tourStep' });
  readonly title = input<TourText>();
  readonly text = input<TourText>();
  readonly stepPosition = input<BoxPosition>();
  readonly stepContent = input<TemplateRef<unknown>>();
  readonly stepContentParams = input<unknown>();
  readonly prevTemplate = input<TemplateRef<unknown>>();
  readonly nextTemplate = input<TemplateRef<unknown>>();
  readonly doneTemplate = input<TemplateRef<unknown>>();
  readonly counterTemplate = input<TemplateRef<unknown>>();
  readonly beforeShow = input<TourHook>();
  readonly afterShow = input<TourHook>();
  readonly beforeHide = input<TourHook>();

  // Plain emitters, since the tour may leave a step after its page has gone.
  @Output() readonly prev = new EventEmitter<void>();
  @Output() readonly next = new EventEmitter<void>();
  @Output() readonly done = new EventEmitter<void>();

  /**
   * These initializers have to stay below the inputs that they read.
   */
  private readonly title$ = latestText(this.title);
  private readonly text$ = latestText(this.text);

  ngAfterViewInit(): void {
    this.templates.setPrevButton(this.prevTemplate());
    this.templates.setNextButton(this.nextTemplate());
    this.templates.setDoneButton(this.doneTemplate());
    this.templates.setCounter(this.counterTemplate());
    // Thrown before the anchor is registered, so a nameless one never gets into the set.
    if (!this.name()) throw new TourConfigError(NAMELESS_STEP_MESSAGE);
    this.anchors.all.add(this);
  }

  ngOnDestroy(): void {
    this.anchors.all.delete(this);
  }

  /**
   * Later changes of the other inputs don't reach a step that was already created. Its emitters
   * and element stay usable after the directive has left the set.
   */
  createStep(): TourStep {
    const { element } = this;
    return {
      name: this.name(),
      element,
      position: this.stepPosition(),
      title: this.title$,
      text: this.text$,
      stepContent: this.stepContent(),
      stepContentParams: this.stepContentParams(),
      nextClicked: this.next,
      prevCliked: this.prev,
      tourDone: this.done,
      beforeShow: this.beforeShow(),
      afterShow: this.afterShow(),
      beforeHide: this.beforeHide(),
      isElementOrAncestorFixed: isElementOrAncestorFixed(element),
      // Read at each call, unlike the fixed state above, which is determined once here.
      transformCssStyle: () => getComputedStyle(element).transform,
    };
  }
}
