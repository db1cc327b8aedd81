/*
 * Groups the sync components into constant tuples for the `imports` of a page: the center with the
 * pipe, and the button with the status block.
 */
import { SyncPipe } from './sync-pipe';
import { SyncResolutionButtonComponent } from './sync-resolution-button-component';
import { SyncResolutionCenterComponent } from './sync-resolution-center-component';
import { SyncResolutionStatusComponent } from './sync-resolution-status-component';

export const SyncResolutionCenterModule = [SyncResolutionCenterComponent, SyncPipe] as const;

export const SyncResolutionButtonModule = [
  SyncResolutionButtonComponent,
  SyncResolutionStatusComponent,
] as const;
