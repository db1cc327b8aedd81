import type { EventEmitter, TemplateRef } from '@angular/core';
import type { NavigationExtras } from '@angular/router';
import type { Observable } from 'rxjs';
import type { BoxPosition } from '../geometry';

export enum TourDirection {
  NEXT = 'NEXT',
  PREV = 'PREV',
}

/** A promise that it returns is waited for. */
export type TourHook = () => unknown;

export interface TourStepHooks {
  beforeShow?: TourHook;
  afterShow?: TourHook;
  beforeHide?: TourHook;
}

/** One entry of a tour's list. */
export interface TourStepConfig extends TourStepHooks {
  name: string;
  /** Finds the element when no anchor has the name. Without it the name is the selector. */
  selector?: string;
  route?: unknown[];
  routeExtras?: NavigationExtras;
  title?: string;
  text?: string;
  /** The side of the box, where the anchor names none. */
  stepDefaultPosition?: BoxPosition;
  backdropOpacity?: number;
  /** Anything else is carried along unread. */
  [other: string]: unknown;
}

/** A step whose element has been found. It belongs to one run of a tour. */
export interface TourStep extends TourStepHooks {
  name: string;
  element: HTMLElement;
  route?: unknown[];
  position?: BoxPosition;
  title: Observable<string | null | undefined>;
  text: Observable<string | null | undefined>;
  stepContent?: TemplateRef<unknown>;
  stepContentParams?: unknown;
  nextClicked: EventEmitter<void>;
  prevCliked: EventEmitter<void>;
  tourDone: EventEmitter<void>;
  backdropOpacity?: number;
  isElementOrAncestorFixed: boolean;
  transformCssStyle: () => string;
  /** The box that is drawn for the step, while it is shown. */
  stepInstance?: unknown;
}

/** Reports a step that has been shown. */
export interface TourStepEvent {
  /** The step's place in the tour, from 1. */
  number: number;
  name: string;
  route?: unknown[];
  actionType: TourDirection;
}

export interface TourStepEntry {
  config: TourStepConfig;
  step?: TourStep;
}
