import { InjectionToken, type TemplateRef } from '@angular/core';
import type { Card } from '#cards/core';
import type { Nil } from '#util';
import type { ModalCardImageViewerComponent } from './modal-card-image-viewer-component';

export type CardViewer = ModalCardImageViewerComponent;

/** The flags are true unless false. Both templates find the `viewer` in their context. */
export interface CardViewerSettings {
  /** Whether a tap beside the card closes the viewer. */
  backdropDismiss?: boolean;
  /** Milliseconds without movement until header and footer fade: 5000 unless given, 0 for never. */
  timeout?: number;
  headerIdle?: boolean;
  footerIdle?: boolean;
  showHeader?: boolean;
  showFooter?: boolean;
  showDetails?: boolean;
  /** Replaces the prices. */
  headerTemplate?: TemplateRef<unknown>;
  headerTemplateContext?: object;
  overlayTemplate?: TemplateRef<unknown>;
  overlayTemplateContext?: object;
  /** Awaited before the details open. */
  onViewDetails?: (viewer: CardViewer) => unknown;
  onDidShow?: (viewer: CardViewer) => unknown;
}

export interface ViewDetailsOptions {
  event?: Event | Nil;
}

export interface ViewFullImageOptions extends ViewDetailsOptions, CardViewerSettings {
  face?: number | string | Nil;
  onDidDismiss?: () => unknown;
}

export interface CardViewerInputs extends CardViewerSettings {
  card: Card;
  face?: number;
}

export const CARD_VIEWER_INPUTS = new InjectionToken<CardViewerInputs>('CARD_VIEWER_INPUTS');
