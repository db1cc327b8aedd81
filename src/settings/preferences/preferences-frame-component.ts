/*
 * Wraps a preference page in the shared detail template: the page's own content goes into the
 * body, and a footer holds the button that closes the outlet. The name and the back link are
 * passed straight through. The host has no box of its own, so the template inside is laid out as
 * if it stood directly in the parent.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { NamedOutletService } from '#navigation';
import { TemplateDetailComponent } from '#shell/frame';
import { DebouncedClickDirective } from '#ui';

/** The frame of a preference page. Every change is written at once, so "Done" only closes it. */
@Component({
  selector: 'app-preferences-frame',
  imports: [DebouncedClickDirective, IonBadge, IonButton, TemplateDetailComponent],
  template: `
    <qv-template-detail [name]="name()" [backHref]="backHref()" [scrollX]="false">
      @if (beta()) {
        <ion-badge slot="mobile-header" color="secondary">Beta</ion-badge>
      }
      <div slot="content" class="content"><ng-content /></div>
      <div slot="footer" class="footer">
        <ion-button expand="block" color="secondary" (debouncedClick)="outlets.close()">
          Done
        </ion-button>
      </div>
    </qv-template-detail>
  `,
  styles: `
    :host {
      display: contents;
    }
    ion-badge {
      margin-inline-end: var(--q-3);
    }
    .content {
      padding-bottom: var(--q-4);
    }
    .footer {
      padding: var(--q-2) var(--q-3) calc(var(--q-2) + var(--ion-safe-area-bottom, 0px));
    }
    ion-button {
      min-height: var(--q-control-touch);
      margin: 0;
    }
  `,
})
export class PreferencesFrameComponent {
  readonly name = input.required<string>();
  /**
   * Accepts null because a missing query parameter is read as null, and a page may pass that on as
   * it is.
   */
  readonly backHref = input<string | null>();
  /**
   * The transform lets a page write a bare "beta" attribute, whose empty string would otherwise be
   * falsy.
   */
  readonly beta = input(false, { transform: booleanAttribute });

  protected readonly outlets = inject(NamedOutletService);
}
