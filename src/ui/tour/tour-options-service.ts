/*
 * Settles the options of a tour into values that its getters hand out. `setOptions` replaces the
 * steps, the texts and the plain options as a whole, but merges a small lasting group with its
 * former values. Defaults of the plain options are mostly applied in the getters, so those fields
 * may stay undefined in the stored object.
 */
import { Service } from '@angular/core';
import { isObservable, of } from 'rxjs';
import type { BoxPosition } from '../geometry';
import { hexToRgb } from '../pipes/hex-to-rgb';
import type { TourOptions, TourText } from './tour-options';
import type { TourStepConfig } from './tour-step';

function toStepConfig(entry: string | TourStepConfig): TourStepConfig {
  if (typeof entry === 'string') {
    // "decks_filter@decks" gives the route ['decks']; with nothing after the "@" the step has no
    // route at all.
    const [name = '', route] = entry.split('@');
    return route ? { name, route: [route] } : { name };
  }
  if (!entry.name) throw new Error(`Step name must be defined:${JSON.stringify(entry, null, 2)}`);
  return entry;
}

function toTextStreams({ prev, next, done, close }: TourOptions['customTexts'] = {}) {
  // Plain texts become streams of one value, so readers can treat both kinds alike. The defaults
  // below replace a missing text, not a null that a given stream emits.
  const stream = (text: TourText) => (isObservable(text) ? text : of(text));
  return {
    prev: stream(prev ?? 'prev'),
    next: stream(next ?? 'next'),
    done: stream(done ?? 'done'),
    close: stream(close ?? null),
  };
}

/** The options of the latest tour. A few of them carry over to a tour that does not name them. */
@Service()
export class TourOptionsService {
  private options: TourOptions = { steps: [] };
  /**
   * The normalised steps; `options.steps` still holds the caller's mix of texts and objects.
   */
  private steps: TourStepConfig[] = [];
  private customTexts = toTextStreams();
  private lasting = {
    stepDefaultPosition: 'bottom' as BoxPosition,
    themeColor: '#3b5560',
    logsEnabled: false,
    showCounter: true,
    showPrevButton: true,
    backdropDismiss: true,
  };

  setOptions(options: TourOptions = { steps: [] }): void {
    const { lasting } = this;
    // Comes first because it can throw: a refused step then leaves the previous options whole.
    this.steps = options.steps.map(toStepConfig);
    // Colour and position use `||`, so an empty text keeps the former value. The switches use
    // `??`, so an explicit false is stored and lasts until a later call gives true.
    this.lasting = {
      stepDefaultPosition: options.stepDefaultPosition || lasting.stepDefaultPosition,
      themeColor: options.themeColor || lasting.themeColor,
      logsEnabled: options.logsEnabled ?? lasting.logsEnabled,
      showCounter: options.showCounter ?? lasting.showCounter,
      showPrevButton: options.showPrevButton ?? lasting.showPrevButton,
      backdropDismiss: options.backdropDismiss ?? lasting.backdropDismiss,
    };
    this.options = { ...options, themeBackdropColor: options.themeBackdropColor || '#FFFFFF' };
    this.setCustomText(options.customTexts);
  }

  /**
   * Replaces the whole set: a label missing from `texts` returns to its default instead of keeping
   * the one set before.
   */
  setCustomText(texts: TourOptions['customTexts']): void {
    this.customTexts = toTextStreams(texts);
  }

  getCustomTexts() {
    return this.customTexts;
  }

  getSteps(): readonly TourStepConfig[] {
    return this.steps;
  }

  getStepConfig(name: string | null | undefined): TourStepConfig | undefined {
    // Spaces around either name are ignored, and the first of two equal names wins. A null or
    // undefined name finds nothing.
    return this.steps.find((step) => step.name.trim() === name?.trim());
  }

  getFirstStepName(): string | undefined {
    return this.options.startWith;
  }

  getStepDefaultPosition(): BoxPosition {
    return this.lasting.stepDefaultPosition;
  }

  areLogsEnabled(): boolean {
    return this.lasting.logsEnabled;
  }

  isCounterVisible(): boolean {
    return this.lasting.showCounter;
  }

  isPrevButtonVisible(): boolean {
    return this.lasting.showPrevButton;
  }

  isBackdropDismiss(): boolean {
    return this.lasting.backdropDismiss;
  }

  getThemeColor(): string {
    return this.lasting.themeColor;
  }

  getThemeBackgroundColor(): string {
    return this.options.themeBackgroundColor || '#FFFFFF';
  }

  getThemeBorderColor(): string {
    // Falls back in a chain: border colour, then background colour, then white.
    return this.options.themeBorderColor || this.getThemeBackgroundColor();
  }

  getThemeTextColor(): string {
    return this.options.themeTextColor || '#000000';
  }

  getThemeButtonTextColor(): string {
    return this.options.themeButtonTextColor || this.getThemeTextColor();
  }

  getBackdropOpacity(): number {
    return this.options.themeBackdropOpacity ?? 0.7;
  }

  /** The three values that go into `rgba(…)`. */
  getBackdropColor(): string | null {
    // The theme colour serves only before the first `setOptions`, which fills in '#FFFFFF', read
    // here as "255, 255, 255". Null if the colour cannot be parsed.
    return this.hexToRgb(this.options.themeBackdropColor ?? this.getThemeColor());
  }

  getWaitingTime(): number {
    // An explicit 0 is kept; only a missing value becomes 1.
    return this.options.waitingTime ?? 1;
  }

  getTargetTimeout(): number {
    return this.options.targetTimeout ?? 0;
  }

  getBeforeNext(): TourOptions['beforeNext'] {
    return this.options.beforeNext;
  }

  getBeforePrev(): TourOptions['beforePrev'] {
    return this.options.beforePrev;
  }

  getNavigateFn(): TourOptions['navigate'] {
    return this.options.navigate;
  }

  getFinishedFn(): TourOptions['finished'] {
    return this.options.finished;
  }

  hexToRgb(color: string): string | null {
    return hexToRgb(color);
  }
}
