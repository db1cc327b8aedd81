import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/** A round floating button: an icon above a small caption. */
@Component({
  selector: 'button[qvTableButton]',
  imports: [IonIcon],
  template: `
    @if (qvTableButton()) {
      <ion-icon aria-hidden="true" [icon]="qvTableButton()" />
    }
    <ng-content />
  `,
  host: { type: 'button' },
  styles: `
    :host {
      display: flex;
      flex: none;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      width: 46px;
      height: 46px;
      padding: 0;
      border-radius: var(--q-round-l);
      background: var(--q-float);
      box-shadow: var(--q-edge), var(--q-shadow-card);
      color: var(--q-text);
      font: inherit;
      font-size: 10px;
      font-weight: var(--q-weight-strong);
      cursor: pointer;
      pointer-events: auto;
      touch-action: manipulation;
      animation: q-fade-in min(150ms, var(--q-calm)) ease-in;
    }
    :host(.large) {
      width: 64px;
      height: 56px;
      font-size: var(--q-type-mark);
    }
    :host(.figure) {
      width: 44px;
      height: 44px;
      font-size: var(--q-type-touch);
    }
    :host(:disabled) {
      color: var(--q-text-off);
      cursor: default;
    }
    :host(:focus-visible) {
      box-shadow: var(--q-focus);
    }
    @media (hover: hover) {
      :host(:enabled:hover) {
        background: var(--q-high);
      }
    }
    ion-icon {
      font-size: 19px;
    }
    :host(.upside-down) ion-icon {
      rotate: 180deg;
    }
  `,
})
export class TableButtonComponent {
  /** The icon's name or URL. */
  readonly qvTableButton = input<string | undefined>('');
}
