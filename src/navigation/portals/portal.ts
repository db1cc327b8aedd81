import type { TemplateRef } from '@angular/core';

/** The name by which contents and outlets find each other. */
export type PortalSlot = string;

export const DETAIL_OUTLET_PORTAL = 'detail-outlet-portal';
export const GLOBAL_TOOLS_PORTAL = 'global-tools-portal';
export const GLOBAL_MODAL_PORTAL = 'global-modal-portal';

interface PortalEnd {
  slot(): PortalSlot;
  isEnabled(): boolean;
  isAttached(): boolean;
  detach(): unknown;
}

/** A live piece of a view that can be shown somewhere else. */
export interface PortalContent extends PortalEnd {
  template(): TemplateRef<unknown>;
  fireAttached(outlet: PortalOutlet): void;
  fireDetached(outlet: PortalOutlet): void;
}

/** A place that shows at most one content of its slot. */
export interface PortalOutlet extends PortalEnd {
  readonly portal: PortalContent | null;
  attach(content: PortalContent): unknown;
  enable(enabled: boolean): void;
  receiveDataEvent(event: PortalDataEvent): void;
}

export interface PortalEvent {
  portal: PortalContent;
  outlet: PortalOutlet;
}

export interface PortalDataEvent extends PortalEvent {
  data: unknown;
}
