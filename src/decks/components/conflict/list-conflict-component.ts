import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { type SyncContext, SyncResolutionCenterComponent } from '#shell/services';
import type { ChangeStats } from './change-stats';

/** A deck's zone, or all cards of a binder, with its number of cards in each copy. */
export interface ConflictRow {
  label: string;
  current: number;
  head: number;
  stats: ChangeStats;
}

/** The conflict panel of a deck or binder: what differs, and which choice would lose cards. */
@Component({
  selector: 'qv-list-conflict',
  imports: [IonButton, SyncResolutionCenterComponent],
  templateUrl: './list-conflict-component.html',
  styleUrl: './list-conflict-component.css',
})
export class ListConflictComponent {
  readonly context = input.required<SyncContext>();
  readonly rows = input.required<readonly ConflictRow[]>();
  /** The number of cards in each copy. */
  readonly totals = input.required<{ current: number; head: number }>();
  /** What the warning begins with. */
  readonly subject = input('Choosing this option');

  readonly viewChanges = output();
  readonly useOurs = output();
  readonly useTheirs = output();

  protected readonly kinds = ['added', 'removed', 'changed'] as const;
  protected readonly surplus = computed(() => this.totals().current - this.totals().head);
  protected readonly lost = computed(() => Math.abs(this.surplus()));
}
