/*
 * Frames a deck whose set-up comes from the URL: the id in the path picks the name and the detail
 * behaviour, and the picture query parameter supplies one background for both the header and its
 * icon. The buttons lead to another deck, to a different top-level page, to details in a named
 * outlet and to an address called nowhere. A pull to refresh runs through the frame's event into a
 * counter shown on the page.
 */
import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonTitle } from '@ionic/angular/ion-title';
import type { RefresherCustomEvent } from '@ionic/core/components';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  NavHeaderIconComponent,
} from '#shell/frame';
import { NamedRouterLink } from '#navigation';

/**
 * Lives in the module and not in the component, so it counts on across instances. The number lands
 * in data-instance, where an unchanged value shows that a page was kept and a higher one that it
 * was built anew.
 */
let built = 0;

/** A page below the top level, with a detail of its own that returns when another is closed. */
@Component({
  selector: 'app-deck',
  imports: [
    IonButton,
    IonTitle,
    MasterDetailComponent,
    NamedRouterLink,
    NavHeaderComponent,
    NavHeaderIconComponent,
    RouterLink,
  ],
  template: `
    @let id = params()?.['id'];
    <qv-master-detail
      defaultBackURL="/decks"
      [name]="'Deck ' + id"
      [detailModal]="id === 'modal'"
      [disableDetail]="id === 'plain'"
      [defaultDetailRoute]="['cards', 'deck-tools']"
      (contentRefreshed)="refresh($event)"
    >
      @let picture = query()?.['picture'];
      <qv-nav-header slot="header" [backgroundImage]="picture">
        <qv-nav-header-icon
          slot="start"
          defaultIcon="logo-buffer"
          defaultHref="/decks"
          [backgroundImage]="picture"
        />
        <ion-title class="q-name">Deck {{ id }}</ion-title>
      </qv-nav-header>
      <div slot="master" style="padding: 12px">
        <ion-button color="secondary" routerLink="/decks/2">Deck 2</ion-button>
        <ion-button color="secondary" routerLink="/collection">Collection</ion-button>
        <ion-button color="secondary" [namedRouterLink]="['cards', 7]">Card 7</ion-button>
        <ion-button color="secondary" [namedRouterLink]="['cards', 'deck-tools']">
          Deck tools
        </ion-button>
        <ion-button color="secondary" routerLink="/nowhere" [queryParams]="{ embedded: 1 }">
          Nowhere
        </ion-button>
        <output>Refreshed: {{ refreshes() }}</output>
      </div>
    </qv-master-detail>
  `,
  host: { '[attr.data-instance]': 'instance' },
})
export default class DeckPage extends MasterDetailPage {
  protected readonly instance = ++built;
  /**
   * A signal and not a snapshot, because the router can keep this instance when only the id
   * changes, as from /decks/1 to /decks/2. The ids "modal" and "plain" switch the template's
   * detail options.
   */
  protected readonly params = toSignal(inject(ActivatedRoute).params);
  protected readonly query = toSignal(inject(ActivatedRoute).queryParams);
  protected readonly refreshes = signal(0);

  protected refresh(event: RefresherCustomEvent): void {
    this.refreshes.update((count) => count + 1);
    // The refresher keeps its spinner until complete is called. Nothing here waits for the
    // returned promise, hence the void.
    void event.target.complete();
  }
}
