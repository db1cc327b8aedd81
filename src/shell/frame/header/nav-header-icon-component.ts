import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { arrowBack } from 'ionicons/icons';
import { BackgroundImageDirective, mediaSignal } from '#ui';
import { backUrlOf, type BackTarget } from '../frame-url';

/** The tile at the start of a page header. On wide screens the back button stands before it. */
@Component({
  selector: 'qv-nav-header-icon',
  imports: [BackgroundImageDirective, IonBackButton, IonIcon],
  template: `
    @if (isWide()) {
      <ion-back-button
        class="qv-nav-header__back"
        icon="arrow-back"
        text=""
        [defaultHref]="backHref()"
      />
    }
    <div class="qv-nav-header__container" [background-image]="backgroundImage()">
      @if (custom()) {
        <ng-content />
      } @else if (!backgroundImage() && defaultIcon()) {
        <ion-icon class="qv-nav-header__icon" aria-hidden="true" [name]="defaultIcon()" />
      }
    </div>
  `,
  styleUrl: './nav-header-icon-component.css',
  host: { class: 'qv-nav-header-icon' },
})
export class NavHeaderIconComponent {
  readonly backgroundImage = input<string | null>();
  /** Shows the children in the tile. */
  readonly custom = input(false, { transform: booleanAttribute });
  /** Where the back button leads when there is no earlier page. */
  readonly defaultHref = input<BackTarget>();
  readonly defaultIcon = input<string>();

  private readonly router = inject(Router);

  protected readonly isWide = mediaSignal('>=md');
  protected readonly backHref = computed(() => backUrlOf(this.router, this.defaultHref()) ?? '/');

  constructor() {
    addIcons({ arrowBack });
  }
}
