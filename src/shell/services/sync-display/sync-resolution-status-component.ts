import { Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { DebouncedClickDirective, EmptyStateComponent, NotificationBlockComponent } from '#ui';
import { SyncResolutionControl } from './sync-resolution-control';

/** Says how an item stands with its saved copy. The page lists the changes below it. */
@Component({
  selector: 'qv-sync-resolution-status',
  imports: [DebouncedClickDirective, EmptyStateComponent, IonButton, NotificationBlockComponent],
  templateUrl: './sync-resolution-status-component.html',
  styleUrl: './sync-notice.css',
  styles: ':host { display: block; margin: var(--q-3) var(--q-4) }',
})
export class SyncResolutionStatusComponent extends SyncResolutionControl {}
