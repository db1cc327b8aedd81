/*
 * Turns the configured steps into a list with a current place, and finds on demand the element
 * that a step name stands for. The options must be set before init, which builds the list and
 * parks the place one before the first step; get then moves it and looks the step up, first among
 * the registered anchors, then by CSS selector. Leaving the list throws, while a missing element
 * only gives undefined. Found records are shared between the lookup map and the list entries, so a
 * position written through one shows in the other.
 */
import { DOCUMENT, EventEmitter, inject, Service } from '@angular/core';
import type { NavigationExtras } from '@angular/router';
import { of, Subject } from 'rxjs';
import { isOnCurrentPage } from '#platform';
import type { BoxPosition } from '../geometry';
import { hasSize } from './has-size';
import { TourAnchors } from './tour-anchors';
import { NAMELESS_STEP_MESSAGE, TourConfigError, TourRangeError } from './tour-errors';
import { TourLogger } from './tour-logger';
import { TourOptionsService } from './tour-options-service';
import { TourDirection, type TourStep, type TourStepConfig, type TourStepEntry } from './tour-step';

const stride = (direction: TourDirection) => (direction === TourDirection.NEXT ? 1 : -1);

function stepAt(element: HTMLElement, { name, title, text }: TourStepConfig): TourStep {
  if (!name) throw new TourConfigError(NAMELESS_STEP_MESSAGE);
  return {
    name,
    element,
    title: of(title),
    text: of(text),
    nextClicked: new EventEmitter(),
    prevCliked: new EventEmitter(),
    tourDone: new EventEmitter(),
    isElementOrAncestorFixed: false,
    // Read at each call, so it gives the transform of that moment.
    transformCssStyle: () => getComputedStyle(element).transform,
  };
}

/** The list of the running tour, the place in it, and the elements of its steps. */
@Service()
export class TourStepsContainerService {
  private readonly document = inject(DOCUMENT);
  private readonly anchors = inject(TourAnchors);
  private readonly options = inject(TourOptionsService);
  private readonly logger = inject(TourLogger);

  private entries: TourStepEntry[] = [];
  private currentStepIndex = -2;
  /** The records of this run by name: what the box writes into one must be there when asked again. */
  private readonly found = new Map<string, TourStep>();

  readonly stepHasBeenModified = new Subject<TourStep>();

  init(): void {
    this.logger.info('Initializing the steps array.');
    // Records of an earlier run would bring back the positions and hooks written into them.
    this.found.clear();
    this.entries = this.options.getSteps().map((config) => ({ config }));
    // One before the first step, since get moves before it reads: to start at index 1 the place is
    // 0, and the first NEXT makes it 1.
    this.currentStepIndex = this.getFirstStepIndex() - 1;
  }

  /** Registers a step that has no anchor in a template. */
  addStep(step: TourStep): void {
    this.logger.info(`Adding step ${step.name} to the steps list.`);
    const { element } = step;
    // Each lookup gets a shallow copy, so fields that a run sets do not reach the registered step.
    this.anchors.all.add({ element, name: () => step.name, createStep: () => ({ ...step }) });
  }

  /** Moves one entry on and gives its step, when its element can be found. */
  get(direction: TourDirection): TourStep | undefined {
    // The place moves even when the lookup then throws or finds nothing: after NEXT past the last
    // of two steps it is 2, and PREV gives index 1 again.
    this.currentStepIndex += stride(direction);
    return this.getCurrent();
  }

  /** The step of the entry that the tour is at, when its element can be found. */
  getCurrent(): TourStep | undefined {
    const entry = this.entries[this.currentStepIndex];
    if (!entry) throw new TourRangeError('The first or last step of the tour cannot be found!');
    return this.getTourStep(entry.config.name);
  }

  getTourStep(name: string): TourStep | undefined {
    const config = this.options.getStepConfig(name);
    const fresh = this.find(name);
    if (!fresh) {
      this.logger.warn(`Step ${name} not found in the DOM. Check whether a condition hides it.`);
      return undefined;
    }

    const known = this.found.get(name);
    // A record is reused only while its element is still the one found. If another element took
    // over, the fresh record replaces it and the written position is dropped.
    const step = known?.element === fresh.element ? known : fresh;
    this.found.set(name, step);
    if (config) {
      // Only gaps are filled, so values from the anchor, or a position recorded during the run,
      // win over the configuration.
      step.route ??= config.route;
      step.position ??= config.stepDefaultPosition;
      step.backdropOpacity ??= config.backdropOpacity;
      step.beforeShow ??= config.beforeShow;
      step.afterShow ??= config.afterShow;
      step.beforeHide ??= config.beforeHide;
      const entry = this.entries[this.currentStepIndex];
      // updatePosition writes to this record, so a step that was never found while current has
      // none and gets only the warning there.
      if (entry?.config.name.trim() === name.trim()) entry.step = step;
    }
    return step;
  }

  /** The element that stands for a step now. Nothing is recorded. */
  findElement(name: string): HTMLElement | undefined {
    return this.find(name)?.element;
  }

  getStepRoute(direction: TourDirection): unknown[] | null {
    return this.neighbour(direction)?.route ?? null;
  }

  getStepRouteExtras(direction: TourDirection): NavigationExtras | undefined {
    return this.neighbour(direction)?.routeExtras;
  }

  /** Records the side on which the box of a step was drawn. */
  updatePosition(name: string, position: BoxPosition): void {
    const { step } = this.getStepElement(name);
    if (step) {
      step.position = position;
      this.stepHasBeenModified.next(step);
    } else {
      this.logger.warn(
        `Trying to modify the position of ${name} to ${position}. ` +
          'Step not found!Is this step located in a different route?',
      );
    }
  }

  getStepNumber(name: string): number {
    return this.getStepIndex(name) + 1;
  }

  getStepsCount(): number {
    return this.options.getSteps().length;
  }

  getStepIndex(name: string): number {
    return this.entries.indexOf(this.getStepElement(name));
  }

  getStepElement(name: string): TourStepEntry {
    const entry = this.entries.find(({ config }) => config.name === name.trim());
    if (entry) return entry;
    throw new TourConfigError(`The step with name: ${name} does not exist in the step list.`);
  }

  getStepConfig(name: string): TourStepConfig {
    return this.getStepElement(name).config;
  }

  getFirstStepIndex(): number {
    const first = this.options.getFirstStepName();
    const index = this.options.getSteps().findIndex(({ name }) => name === first);
    if (index < 0 && first) {
      this.logger.warn(
        `The step ${first} does not exist. Check in your step list if it's present.`,
      );
    }
    // A search that finds nothing gives -1, which becomes 0, so the tour begins at the top of the
    // list.
    return Math.max(0, index);
  }

  private neighbour(direction: TourDirection): TourStepConfig | undefined {
    // Peeks without moving the place. Beyond either end it gives undefined, which getStepRoute
    // turns into null.
    return this.entries[this.currentStepIndex + stride(direction)]?.config;
  }

  private find(name: string): TourStep | undefined {
    const config = this.options.getStepConfig(name);
    return this.fromAnchor(name) ?? (config && this.fromSelector(config));
  }

  /** A page may have the anchor once for each layout, and hide all but one. */
  private fromAnchor(name: string): TourStep | undefined {
    const named = [...this.anchors.all].filter(
      (anchor) => anchor.name() === name && isOnCurrentPage(anchor.element),
    );
    // The last anchor that has a size wins, and if none has one, the last of all. With no anchor
    // on the current page the selector is tried.
    return (named.findLast(({ element }) => hasSize(element)) ?? named.at(-1))?.createStep();
  }

  private fromSelector(config: TourStepConfig): TourStep | undefined {
    const matches = this.document.querySelectorAll<HTMLElement>(config.selector || config.name);
    const element = Array.from(matches).find(isOnCurrentPage);
    return element && stepAt(element, config);
  }
}
