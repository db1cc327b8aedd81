import { DOCUMENT, inject, type OnDestroy, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { filter, interval, type Observable, Subject, takeUntil } from 'rxjs';
import { rememberFocus } from '#platform';
import { Timer } from '#util';
import { TourDocumentService, TourEventListenerService } from '../geometry';
import { hasSize } from './has-size';
import { TourBackdropService } from './tour-backdrop-service';
import { TourControlService } from './tour-control-service';
import { TourRangeError, TourStepNotFoundError } from './tour-errors';
import { tourExits$ } from './tour-exits';
import { TourLogger } from './tour-logger';
import { TourOptionsService } from './tour-options-service';
import { TourClosedError, TourRun } from './tour-run';
import { TourScroller } from './tour-scroller';
import { TourDirection, type TourHook, type TourStep, type TourStepEvent } from './tour-step';
import { TourStepDrawerService } from './tour-step-drawer-service';
import { TourStepsContainerService } from './tour-steps-container-service';

/** How often a target is looked for while its page loads, and measured while it is shown. */
const LOOK_MS = 100;

/** A hook that fails doesn't stop the tour; its error reaches the error handler. */
async function runHook(hook: TourHook | undefined): Promise<void> {
  try {
    await hook?.();
  } catch (error) {
    Timer.raise(error);
  }
}

/**
 * Walks through the steps of a tour: navigates, waits, runs the hooks, draws and reports.
 * Every wait goes through the `TourRun`, so that nothing goes on once the tour was closed.
 */
@Service()
export class TourStepService implements OnDestroy {
  private readonly document = inject(DOCUMENT);
  private readonly router = inject(Router);
  private readonly backdrop = inject(TourBackdropService);
  private readonly control = inject(TourControlService);
  private readonly drawer = inject(TourStepDrawerService);
  private readonly geometry = inject(TourDocumentService);
  private readonly listener = inject(TourEventListenerService);
  private readonly logger = inject(TourLogger);
  private readonly options = inject(TourOptionsService);
  private readonly scroller = inject(TourScroller);
  private readonly steps = inject(TourStepsContainerService);

  private readonly started = new Subject<Observable<TourStepEvent>>();
  private run?: TourRun;
  private restoreFocus?: () => void;

  readonly tourStarted$ = this.started.asObservable();

  constructor() {
    const on = <T>(source$: Observable<T>, act: (value: T) => void) =>
      source$.pipe(takeUntilDestroyed()).subscribe(act);
    on(this.control.startTour$, () => this.started.next(this.startTour()));
    on(this.control.close$, () => this.close());
    on(this.control.next$, () => this.next());
    on(this.control.prev$, () => this.prev());
    on(this.listener.scrollEvent, () => this.backdrop.redraw());
    on(this.listener.resizeEvent, () => this.backdrop.redrawTarget(this.run?.step));
    this.listener.startListeningScrollEvents();
  }

  ngOnDestroy(): void {
    if (this.run) this.stop(this.run);
  }

  startTour(): Observable<TourStepEvent> {
    this.close();
    const run = (this.run = new TourRun());
    this.restoreFocus = rememberFocus(this.document);
    this.steps.init();
    this.geometry.setDocumentHeight();
    this.listener.startListeningResizeEvents();
    tourExits$(this.document)
      .pipe(takeUntil(run.closed$))
      .subscribe(() => this.control.close());
    interval(LOOK_MS)
      .pipe(
        filter(() => run.isShowing),
        takeUntil(run.closed$),
      )
      .subscribe(() => run.step && this.followTarget(run.step));
    void this.tryShowStep(run, TourDirection.NEXT);
    return run.events.asObservable();
  }

  next(): void {
    this.leave(TourDirection.NEXT);
  }

  prev(): void {
    this.leave(TourDirection.PREV);
  }

  close(): void {
    const { run, restoreFocus } = this;
    if (!run) return;
    this.stop(run);
    run.step?.tourDone.emit();
    const finished = this.options.getFinishedFn();
    void runHook(() => finished?.(run.step)).then(() => {
      restoreFocus?.();
      run.events.complete();
    });
    this.scroller.reset();
  }

  private stop(run: TourRun): void {
    this.run = undefined;
    run.close();
    if (run.step) this.drawer.remove(run.step);
    this.listener.stopListeningResizeEvents();
    this.backdrop.remove();
  }

  private leave(direction: TourDirection): void {
    const { run } = this;
    if (!run?.step || !run.isShowing) return;
    run.isShowing = false;
    this.drawer.remove(run.step);
    (direction === TourDirection.NEXT ? run.step.nextClicked : run.step.prevCliked).emit();
    if (!run.isClosed) void this.tryShowStep(run, direction);
  }

  /** Shows the nearest step in that direction whose target is there. It never rejects. */
  private async tryShowStep(run: TourRun, direction: TourDirection): Promise<void> {
    try {
      await run.survive(this.navigateToStepPage(direction));
      this.backdrop.fadeIn();
      await run.wait(this.options.getWaitingTime());
      await this.showStep(run, direction);
    } catch (error) {
      if (error instanceof TourClosedError) return;
      if (error instanceof TourStepNotFoundError) return this.tryShowStep(run, direction);
      if (error instanceof TourRangeError) {
        this.logger.error('Forcing the tour closure: First or Last step not found in the DOM.');
      } else {
        Timer.raise(error);
      }
      // Also after an unexpected failure, or an invisible backdrop would go on covering the page.
      if (!run.isClosed) this.control.close();
    }
  }

  private async navigateToStepPage(direction: TourDirection): Promise<void> {
    const route = this.steps.getStepRoute(direction);
    if (!route) return;
    const extras = this.steps.getStepRouteExtras(direction);
    const navigate = this.options.getNavigateFn();
    if (navigate) await runHook(() => navigate(direction, route, extras));
    else void runHook(() => this.router.navigate(route, extras));
  }

  private async showStep(run: TourRun, direction: TourDirection): Promise<void> {
    const isNext = direction === TourDirection.NEXT;
    await run.survive(
      runHook(isNext ? this.options.getBeforeNext() : this.options.getBeforePrev()),
    );
    await run.survive(runHook(run.step?.beforeHide));

    run.step = this.steps.get(direction);
    await this.waitFor(run, () => !!(run.step ??= this.steps.getCurrent()));
    const { step } = run;
    if (!step) throw new TourStepNotFoundError();
    await run.survive(runHook(step.beforeShow));
    // Only now, since the hook may open the menu that holds the target.
    if (!(await this.waitFor(run, () => this.hasTarget(step)))) throw new TourStepNotFoundError();

    this.scroller.scrollIfElementBeyondOtherElements(step);
    this.backdrop.draw(step);
    this.drawStep(step);
    run.isShowing = true;
    const { name, route } = step;
    run.events.next({ number: this.steps.getStepNumber(name), name, route, actionType: direction });
    if (!run.isClosed) await runHook(step.afterShow);
  }

  /** Gives a page the options' `targetTimeout` to load its data or to open its sheet. */
  private async waitFor(run: TourRun, isThere: () => boolean): Promise<boolean> {
    for (let ms = 0; !isThere(); ms += LOOK_MS) {
      if (ms >= this.options.getTargetTimeout()) return false;
      await run.wait(LOOK_MS);
    }
    return true;
  }

  private drawStep(step: TourStep): void {
    step.position ??= this.options.getStepDefaultPosition();
    this.scroller.keepInWindow(step, this.drawer.draw(step).size().height);
  }

  /** A page that is still loading moves the target, and no event tells of that. */
  private followTarget(step: TourStep): void {
    if (!this.hasTarget(step) || !this.backdrop.hasTargetMoved(step)) return;
    this.scroller.scrollIfElementBeyondOtherElements(step);
    this.backdrop.redrawTarget(step);
    this.drawer.redraw(step);
  }

  /** Whether the target has a size. One that its page has drawn anew is found again. */
  private hasTarget(step: TourStep): boolean {
    if (!hasSize(step.element)) step.element = this.steps.findElement(step.name) ?? step.element;
    return hasSize(step.element);
  }
}
