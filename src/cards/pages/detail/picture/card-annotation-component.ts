/*
 * Renders the text of an annotation, then its links as anchors or as outlined buttons, then the
 * projected content. In both styles a click goes through openLink to the browser service, and the
 * href of an anchor isn't followed by the click itself.
 */
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { linkOutline } from 'ionicons/icons';
import type { CardAnnotation } from '#cards/core';
import { BrowserService } from '#shell/services';

/** A note on a card with its links. Content follows as its actions. */
@Component({
  selector: 'qv-card-annotation',
  imports: [IonButton, IonIcon],
  template: `
    <p>{{ annotation().text }}</p>
    @for (link of annotation().links; track $index) {
      @if (linkStyle() === 'buttons') {
        <ion-button size="small" fill="outline" (click)="openLink(link.url)">
          {{ link.label }}
        </ion-button>
      } @else {
        <a [href]="link.url" (click)="openLink(link.url)">
          <ion-icon name="link-outline" aria-hidden="true" />
          {{ link.label }}
        </a>
      }
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
      font-size: var(--q-type-control);
      line-height: 1.45;
    }
    p {
      margin: 0;
    }
    a {
      display: block;
      margin-top: var(--q-2);
    }
    ion-icon {
      vertical-align: -2px;
    }
    ion-button {
      margin: var(--q-2) var(--q-2) 0 0;
    }
  `,
})
export class CardAnnotationComponent {
  private readonly browser = inject(BrowserService);

  readonly annotation = input.required<CardAnnotation>();
  readonly linkStyle = input<'list' | 'buttons'>('list');

  constructor() {
    // Ionicons registers the camel-case key under its kebab-case name too, which is the
    // "link-outline" the template asks for.
    addIcons({ linkOutline });
  }

  /** The answer keeps an anchor from leaving the application. */
  protected openLink(url: string): false {
    // Left unawaited on purpose: an async handler would return a promise, and Angular prevents the
    // default action only for a literal false.
    void this.browser.open({ url });
    return false;
  }
}
