/*
 * Bundles both portal ends and the router outlet wrapper, so that a component can import them
 * together.
 */
import { PortalContentComponent } from './portal-content-component';
import { PortalOutletComponent } from './portal-outlet-component';
import { ResponsiveRouterOutletComponent } from './responsive-router-outlet-component';

export const PortalsModule = [
  PortalContentComponent,
  PortalOutletComponent,
  ResponsiveRouterOutletComponent,
] as const;
