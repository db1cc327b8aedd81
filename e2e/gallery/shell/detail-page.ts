/*
 * Fills a side outlet with a page that has a search bar, sixty lines of text and a footer. It
 * finds out from the route which outlet it is in and hands that to the frame, together with a
 * guard that the frame can ask before it closes. The checkbox in the footer sets the flag that the
 * guard reads.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TemplateDetailComponent } from '#shell/frame';
import { type NamedOutlet, NamedRouterLink } from '#navigation';
import { OverlayFactory } from '#ui';

/**
 * Shared by the instances in all outlets, so no two pages built since the module loaded carry the
 * same data-instance.
 */
let built = 0;

/** A page of the detail or the tools outlet. */
@Component({
  selector: 'app-detail',
  imports: [
    IonButton,
    IonSearchbar,
    IonToolbar,
    NamedRouterLink,
    RouterLink,
    TemplateDetailComponent,
  ],
  template: `
    <qv-template-detail
      scrollHintEnabled
      [name]="params()?.['id'] ? 'card ' + params()?.['id'] : 'tools'"
      [outlet]="outlet"
      [beforeDismiss]="mayClose"
    >
      <ion-searchbar slot="search" placeholder="Filter" />
      <div slot="content" style="padding: 0 16px">
        <ion-button color="secondary" [namedRouterLink]="['cards', 'next']">Next</ion-button>
        <ion-button color="secondary" routerLink="/decks/3">Deck 3</ion-button>
        <ion-button color="secondary" (click)="alert()">Alert</ion-button>
        @for (line of lines; track $index) {
          <p class="q-dim">Line {{ $index + 1 }}</p>
        }
      </div>
      <div slot="footer-tab" style="padding: 6px 16px; text-align: center">€24.90</div>
      <ion-toolbar slot="footer">
        <label style="padding: 12px"
          ><input #pin type="checkbox" (change)="isPinned = pin.checked" /> Keep open</label
        >
        <ion-button slot="end">Add to deck</ion-button>
      </ion-toolbar>
    </qv-template-detail>
  `,
  host: { '[attr.data-instance]': 'instance', '[attr.data-outlet]': 'outlet' },
})
export default class DetailPage {
  private readonly route = inject(ActivatedRoute);
  private readonly overlays = inject(OverlayFactory);

  protected readonly instance = ++built;
  /**
   * Index 0 is the root route and index 1 the top-level route below it. This component may sit
   * deeper, as in cards/:id, where its own route would report the primary outlet. The cast is
   * unchecked, so the top-level route must be in a named outlet.
   */
  protected readonly outlet = this.route.pathFromRoot[1]?.outlet as NamedOutlet;
  protected readonly params = toSignal(this.route.params);
  /**
   * Sixty undefined entries that exist for their count, which is why the template tracks them by
   * $index.
   */
  protected readonly lines = Array.from({ length: 60 });
  protected isPinned = false;
  /**
   * An arrow function keeps its this when it is passed as an input. It reads the flag at the
   * moment of the call, so a change of the checkbox counts at once.
   */
  protected readonly mayClose = () => !this.isPinned;

  protected async alert(): Promise<void> {
    // The inner await yields the alert element, the outer one waits until it is presented, not
    // until it is answered.
    await (await this.overlays.alert({ header: 'Sure?', buttons: ['OK'] })).present();
  }
}
