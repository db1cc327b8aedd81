import {
  booleanAttribute,
  Component,
  computed,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { addIcons } from 'ionicons';
import { calendarOutline } from 'ionicons/icons';
import { Dates } from '#util';
import { DateDialogComponent } from './date-dialog-component';
import { dayOf } from './day-of';

/** Shaped like Ionic's change events; the value is an ISO date and time in universal time. */
export interface DateChange {
  target: { value: string };
  detail: { value: string };
}

/** A date that is chosen in a small calendar. The page saves it from the events. */
@Component({
  selector: 'qv-input-datetime',
  imports: [DateDialogComponent, IonButton, IonIcon, IonItem],
  templateUrl: './input-datetime-component.html',
  styleUrl: './input-datetime-component.css',
  host: { '[attr.title]': 'null' },
})
export class InputDatetimeComponent {
  readonly boundValue = input<string | null | undefined>(null, { alias: 'value' });
  readonly title = input('Choose a date');
  /** "stacked" above the date, or at the "start" or "end" of the row. */
  readonly labelPosition = input('stacked');
  readonly disabled = input(false, { transform: booleanAttribute });

  readonly valueChanged = output<DateChange>();
  readonly valueCleared = output();

  protected readonly open = signal(false);
  protected readonly current = linkedSignal(() => this.boundValue() ?? null);
  protected readonly day = computed(() => dayOf(this.current()));
  protected readonly text = computed(() => {
    const day = this.day();
    return day
      ? new Date(day).toLocaleDateString('en-US', { dateStyle: 'medium', timeZone: 'UTC' })
      : '';
  });

  constructor() {
    addIcons({ calendarOutline });
  }

  get value(): string | null {
    return this.current();
  }

  /** Asked anew, since a page may be open past midnight. */
  protected today(): string {
    return Dates.getDateString(Dates.localNow());
  }

  protected choose(day: string): void {
    // Confirming the same day keeps its time; midday stays the same day in almost every zone.
    const value = day === this.day() ? this.current()! : `${day}T12:00:00.000Z`;
    this.current.set(value);
    this.valueChanged.emit({ target: { value }, detail: { value } });
  }
}
