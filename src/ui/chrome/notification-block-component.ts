/*
 * Derives the colours of a notice from one colour name and reports its dismissal. `color` is
 * normalised first, then `colors` looks it up and the host bindings apply the result. `dismiss`
 * hides nothing itself: it sends the component to the listeners, and the parent has to remove it.
 */
import { Component, computed, input } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { Subject } from 'rxjs';

/** A whole block in one of these theme colours would outshine the cards, so it takes a calm tone. */
const CALM_BACKGROUNDS = new Map([
  ['dark', 'var(--q-raised)'],
  ['primary', 'var(--q-lamp-wash)'],
  ['success', 'var(--q-up-wash)'],
  ['warning', 'var(--q-warn-wash)'],
  ['danger', 'var(--q-down-wash)'],
  ['transparent', 'transparent'],
]);

/** A notice for hints, warnings and empty states. It can be dismissed when `dismissed` is heard. */
@Component({
  selector: 'qv-notification-block',
  imports: [IonButton, IonIcon],
  templateUrl: './notification-block-component.html',
  styleUrl: './notification-block-component.css',
  host: { '[style.background-color]': 'colors().background', '[style.color]': 'colors().text' },
})
export class NotificationBlockComponent {
  /**
   * Left out, the colour is "dark"; given as null or blank, it is "light". " Danger " becomes
   * "danger", which the lookup in `colors` needs.
   */
  readonly color = input('dark', {
    transform: (name: string | null | undefined) => name?.trim().toLowerCase() || 'light',
  });
  readonly icon = input<string | null>();
  readonly iconClass = input<string | null>();
  readonly iconColor = input<string | undefined>();
  readonly dismissIcon = input('close');
  readonly dismissLabel = input('Dismiss');

  /**
   * A subject can tell through `observed` whether anyone listens, which a plain output doesn't
   * offer.
   */
  protected readonly dismissals = new Subject<{ target: NotificationBlockComponent }>();
  readonly dismissed = outputFromObservable(this.dismissals);

  protected readonly colors = computed(() => {
    const name = this.color();
    const calm = CALM_BACKGROUNDS.get(name);
    // "danger" gets its wash and the normal text colour; "light" is not in the map and gets
    // `--ion-color-light` with its contrast colour.
    return calm
      ? { background: calm, text: 'var(--q-text)' }
      : { background: `var(--ion-color-${name})`, text: `var(--ion-color-${name}-contrast)` };
  });

  constructor() {
    addIcons({ close });
  }

  dismiss(): void {
    this.dismissals.next({ target: this });
  }
}
