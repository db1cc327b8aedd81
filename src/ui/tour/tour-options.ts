import type { NavigationExtras } from '@angular/router';
import type { Observable } from 'rxjs';
import type { BoxPosition } from '../geometry';
import type { TourDirection, TourHook, TourStep, TourStepConfig } from './tour-step';

export type TourText = string | null | undefined | Observable<string | null | undefined>;
export type TourButton = 'prev' | 'next' | 'done' | 'close';

export interface TourOptions {
  /** A text is a name, or "name@route". */
  steps: readonly (string | TourStepConfig)[];
  startWith?: string;
  stepDefaultPosition?: BoxPosition;
  logsEnabled?: boolean;
  showCounter?: boolean;
  showPrevButton?: boolean;
  backdropDismiss?: boolean;
  themeColor?: string;
  themeBackdropOpacity?: number;
  themeBackdropColor?: string;
  themeBackgroundColor?: string;
  themeBorderColor?: string;
  themeTextColor?: string;
  /** The labels of buttons in the `themeColor`. Defaults to the `themeTextColor`. */
  themeButtonTextColor?: string;
  /** Milliseconds between navigating to a step and looking for it. */
  waitingTime?: number;
  /** Milliseconds that a missing or hidden target gets before its step is skipped. Defaults to 0. */
  targetTimeout?: number;
  customTexts?: Partial<Record<TourButton, TourText>>;
  beforeNext?: TourHook;
  beforePrev?: TourHook;
  /** Takes the place of the router. */
  navigate?: (direction: TourDirection, route: unknown[], extras?: NavigationExtras) => unknown;
  finished?: (lastStep: TourStep | undefined) => unknown;
}
