import { Directive, inject } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { Subject } from 'rxjs';
import { type BackButtonEvent, BackButtonService } from '#navigation';
import { Threads } from '#util';

/** Lets a page cancel what Ionic's back button is about to do. */
@Directive({ selector: 'ion-back-button' })
export class BackButtonElementDirective {
  private readonly backButtons = inject(BackButtonService);
  private readonly clicks = new Subject<BackButtonEvent>();

  readonly backClicked = outputFromObservable(this.clicks);

  constructor() {
    // Ionic offers no hook before it navigates, so its click action is put aside.
    const button = inject(IonBackButton, { self: true }) as unknown as {
      onClick(click: Event): void;
    };
    const goBack = button.onClick.bind(button);
    button.onClick = (click) => void this.intercept(click, () => goBack(click));
  }

  private async intercept(click: Event, proceed: () => void): Promise<void> {
    const event = await this.backButtons.createDelegateEvent(click, 'click-intercepted', {
      proceed,
    });
    this.clicks.next(event);
    await Threads.resolveOthers();
    // Does nothing once a listener has cancelled.
    event.detail.proceed();
  }
}
