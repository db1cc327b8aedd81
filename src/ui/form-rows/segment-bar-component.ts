/*
 * Draws one Ionic segment button per string and hands the user's pick on through `chosen`. Each
 * string serves as value, as tracking key and, in title case, as text. The selection belongs to
 * the parent: `value` goes down, `chosen` comes up, and nothing is stored in between. With no
 * segments the whole bar is hidden.
 */
import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { addIcons } from 'ionicons';
import { alertCircle, checkmarkCircle } from 'ionicons/icons';
import type { Nil } from '#util';
import { TitleCasePipe } from '../pipes';

/** The segments of a side page. One of them can show whether it needs the user's attention. */
@Component({
  selector: 'qv-segment-bar',
  imports: [IonIcon, IonLabel, IonSegment, IonSegmentButton, TitleCasePipe],
  template: `
    <ion-segment [value]="value() ?? undefined" (ionChange)="choose($event.detail.value)">
      @for (segment of segments(); track segment) {
        <ion-segment-button
          [disabled]="disabled()"
          [layout]="segment === marked() ? 'icon-end' : 'icon-hide'"
          [value]="segment"
        >
          <ion-label>{{ segment | titlecase }}</ion-label>
          @if (segment === marked()) {
            <ion-icon
              aria-hidden="true"
              [class.alert]="alert()"
              [name]="alert() ? 'alert-circle' : 'checkmark-circle'"
            />
          }
        </ion-segment-button>
      }
    </ion-segment>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--q-2) var(--q-3);
      background: var(--q-panel);
    }
    ion-segment {
      grid-auto-columns: auto;
      justify-content: stretch;
    }
    ion-segment-button {
      --padding-start: 6px;
      --padding-end: 6px;
      max-width: none;
      font-size: var(--q-type-body);
    }
    ion-segment-button ion-label {
      margin-inline: 0;
    }
    ion-segment-button ion-icon {
      flex: none;
      margin-inline: var(--q-1) 0;
      color: var(--q-text-3);
      font-size: 16px;
    }
    ion-segment-button ion-icon.alert {
      color: var(--q-warn);
    }
    @media (prefers-reduced-motion: no-preference) {
      .alert {
        animation: pulse 2s 0.7s;
      }
    }
    @keyframes pulse {
      25%,
      75% {
        scale: 1.3;
      }
      50% {
        scale: 1;
      }
    }
  `,
  host: { '[hidden]': '!segments().length' },
})
export class SegmentBarComponent {
  /**
   * Must hold no duplicates, as the template tracks, marks and selects a segment by its string.
   */
  readonly segments = input.required<readonly string[]>();
  /**
   * Null becomes undefined on its way to Ionic, whose `value` is not typed to take null.
   */
  readonly value = input<string | Nil>();
  /** The segment that carries a check mark, or with `alert` a warning sign. */
  readonly marked = input<string>();
  /**
   * Matters for the marked segment alone. The warning sign pulses twice, after a delay of 0.7 s,
   * unless the user prefers reduced motion.
   */
  readonly alert = input(false);
  readonly disabled = input(false);

  readonly chosen = output<string>();

  constructor() {
    // Registers the icons so that the template can use them by name; the camel-case keys are also
    // found as 'alert-circle' and 'checkmark-circle'.
    addIcons({ alertCircle, checkmarkCircle });
  }

  /**
   * Ionic's event may carry no value, which is dropped so that listeners get a string each time. A
   * number would be turned into text, 2 into '2'.
   */
  protected choose(value: string | number | undefined): void {
    if (value !== undefined) this.chosen.emit(String(value));
  }
}
