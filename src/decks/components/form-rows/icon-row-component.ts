/*
 * Turns a card id into a card and shows its cropped art at the end of a tappable row, or the word
 * "Select" while there is no image URL. The id flows from the input through a lookup into a signal
 * that the template reads. A tap emits `choose` and changes nothing here: a new icon appears once
 * the parent passes in another id.
 */
import { Component, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { switchMap } from 'rxjs';
import { CardPopulater } from '#cards/core';
import { CardImgUrlPipe } from '#core';
import { DebouncedClickDirective } from '#ui';
import type { Nil } from '#util';

/** The row that shows the icon of a deck or binder, and asks for another. Its content is the label. */
@Component({
  selector: 'qv-icon-row',
  imports: [CardImgUrlPipe, DebouncedClickDirective, IonItem, IonLabel],
  template: `
    <ion-item button lines="none" [detail]="false" (debouncedClick)="choose.emit()">
      <ion-label><ng-content /></ion-label>
      @if (card() | cardImgUrl: 'art_crop'; as url) {
        <img slot="end" [src]="url" [alt]="card()?.name" />
      } @else {
        <span slot="end">Select</span>
      }
    </ion-item>
  `,
  styles: `
    :host {
      display: block;
    }
    ion-item {
      --padding-start: var(--q-4);
      --inner-padding-end: var(--q-4);
    }
    img {
      width: 60px;
      height: 44px;
      border-radius: var(--q-round-s);
      object-fit: cover;
    }
    span {
      padding: var(--q-2) var(--q-3);
      border-radius: var(--q-round-m);
      background: var(--q-lifted);
      font-size: var(--q-type-control);
      font-weight: var(--q-weight-strong);
    }
  `,
})
export class IconRowComponent {
  /** The printing that is the icon. */
  readonly cardId = input<string | Nil>();

  readonly choose = output();

  private readonly populater = inject(CardPopulater);
  /**
   * `switchMap` drops the lookup of the previous id when the id changes, so a late answer can't
   * replace the newer icon. The signal is undefined until the first lookup answers, and the
   * template allows for that with `card()?.name`.
   */
  protected readonly card = toSignal(
    toObservable(this.cardId).pipe(switchMap((id) => this.populater.getId(id))),
  );
}
