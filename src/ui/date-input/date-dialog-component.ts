/*
 * Edits a draft of the day in a modal and reports the outcome to the parent. Opening copies `day`
 * into `selection`, picking changes that copy, and `confirm` emits it. The parent controls `open`,
 * so it must answer `closed` by setting it to false.
 */
import { Component, effect, input, output, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModal } from '@ionic/angular/ion-modal';
import { addIcons } from 'ionicons';
import { closeOutline, trashOutline } from 'ionicons/icons';

/** The calendar of the date field. Days are texts such as "2024-12-30". */
@Component({
  selector: 'qv-date-dialog',
  imports: [IonButton, IonDatetime, IonIcon, IonModal],
  templateUrl: './date-dialog-component.html',
  styleUrl: './date-dialog-component.css',
})
export class DateDialogComponent {
  readonly open = input(false);
  readonly heading = input('');
  readonly day = input<string>();
  readonly today = input.required<string>();

  readonly confirmed = output<string>();
  readonly cleared = output();
  readonly wasReset = output();
  readonly closed = output();

  protected readonly selection = signal<string | undefined>(undefined);
  protected readonly clearable = signal(false);

  constructor() {
    addIcons({ closeOutline, trashOutline });
    effect(() => {
      if (!this.open()) return;
      // Untracked, so that a new `day` while the dialog is open doesn't overwrite what the user
      // has picked.
      const day = untracked(this.day);
      this.selection.set(day);
      this.clearable.set(!!day);
    });
  }

  protected pick(value: string | string[] | null | undefined): void {
    // "2024-12-30T08:15:00" is cut to "2024-12-30"; a list or null leaves the selection as it was.
    if (typeof value === 'string') this.selection.set(value.slice(0, 10));
  }

  protected reset(): void {
    this.selection.set(this.day());
    this.wasReset.emit();
  }

  protected confirm(): void {
    const day = this.selection();
    // Without a selection the dialog closes and confirms nothing.
    if (day) this.confirmed.emit(day);
    this.closed.emit();
  }
}
