/*
 * Offers lengths from 50 down to 5 minutes on a wheel and hands the chosen one to the modal around
 * it. The duration signal starts at the stored length, follows the wheel and is read by Confirm.
 * Nothing is saved here; GameTimer.editTimer takes the result from the modal and stores it.
 */
import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonPicker } from '@ionic/angular/ion-picker';
import { IonPickerColumn } from '@ionic/angular/ion-picker-column';
import { IonPickerColumnOption } from '@ionic/angular/ion-picker-column-option';
import { hostElement } from '#ui';
import { Time } from '#util';
import { LifeCounterService } from '../../game/life-counter-service';

/** The sheet that asks for the timer's length. It closes with the milliseconds. */
@Component({
  selector: 'app-life-counter-duration',
  imports: [IonButton, IonPicker, IonPickerColumn, IonPickerColumnOption],
  template: `
    <header>
      <ion-button fill="clear" color="medium" (click)="dismiss()">Cancel</ion-button>
      <h2>Timer</h2>
      <ion-button fill="clear" (click)="dismiss(duration())">Confirm</ion-button>
    </header>
    <ion-picker>
      <ion-picker-column
        aria-label="Timer"
        [value]="duration()"
        (ionChange)="duration.set(+($event.detail.value ?? duration()))"
      >
        @for (count of minutes; track count) {
          <ion-picker-column-option [value]="count * minute">
            {{ count }} minutes
          </ion-picker-column-option>
        }
      </ion-picker-column>
    </ion-picker>
  `,
  styles: `
    :host {
      position: static;
      display: block;
      padding-bottom: var(--ion-safe-area-bottom, 0);
      contain: none;
    }

    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding: var(--q-1);
    }

    h2 {
      margin: 0;
      font-size: var(--q-type-title);
    }

    ion-picker {
      --fade-background-rgb: var(--ion-overlay-background-color-rgb);
      --highlight-background: var(--q-lifted);
    }
  `,
})
export class DurationPickerComponent {
  private readonly host = hostElement();

  protected readonly minute = Time.MINUTE;
  /**
   * Multiplied by the minute for each option's value, so 50 stands for 3,000,000 ms.
   */
  protected readonly minutes = [50, 45, 40, 35, 30, 25, 20, 15, 10, 5];
  /**
   * Confirm without a turn of the wheel returns the stored length unchanged.
   */
  protected readonly duration = signal(inject(LifeCounterService).getTimer().duration);

  /**
   * The role follows from the argument: Cancel passes none, so the modal closes with undefined as
   * its data. Outside an ion-modal the call does nothing.
   */
  protected dismiss(duration?: number): void {
    void this.host.closest('ion-modal')?.dismiss(duration, duration ? 'confirm' : 'cancel');
  }
}
