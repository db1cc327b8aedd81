/*
 * Shows the deck graphic on its own page, with a back button and a notice about loading the deck.
 * `FollowedDeck` supplies the deck to the notice, the graphic and the back link alike. Entering
 * the page stores the active themes and switches to 'embedded'; leaving restores them, and
 * destruction does so if leaving has not. Ionic can keep a page alive in its stack, which is why
 * this hangs on the view hooks and not on the constructor.
 */
import { Component, computed, inject, type OnDestroy, ViewEncapsulation } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { arrowBack } from 'ionicons/icons';
import { getDeckURL } from '#decks/core';
import { MasterDetailComponent } from '#shell/frame';
import { type ThemeDefinition, ThemeService } from '#ui';
import { DeckLoadNoticeComponent } from '../deck-load-notice-component';
import { FollowedDeck } from '../followed-deck';
import { DeckVisualViewComponent } from './deck-visual-view-component';

/** The deck graphic on a page of its own, which is dark whatever the user's theme. */
@Component({
  selector: 'app-decklist-view-visual',
  imports: [
    DeckLoadNoticeComponent,
    DeckVisualViewComponent,
    IonButton,
    IonIcon,
    MasterDetailComponent,
  ],
  template: `
    <qv-master-detail
      name="Quivane"
      [globalFooter]="false"
      [mobileHeader]="false"
      [scrollHintEnabled]="false"
    >
      <div slot="collapse" class="visual-page__back">
        <ion-button fill="clear" size="small" (click)="goBack()">
          <ion-icon slot="start" aria-hidden="true" [icon]="arrowBack" />
          {{ source.hasFailed() ? 'Back to decks' : 'Back to deck' }}
        </ion-button>
      </div>
      <div slot="master">
        <qv-deck-load-notice [source]="source" />
        <qv-deck-visual-view [deck]="source.deck()" />
      </div>
    </qv-master-detail>
  `,
  // Printing has to reach the side menu, which stands outside the page.
  encapsulation: ViewEncapsulation.None,
  styles: `
    .visual-page__back {
      padding: calc(var(--q-2) + var(--ion-safe-area-top, 0px)) var(--q-2) var(--q-2);
    }
    .visual-page__back ion-button {
      min-width: 120px;
      min-height: var(--q-control-touch);
    }
    @media print {
      .visual-page__back,
      body:has(app-decklist-view-visual:not(.ion-page-hidden)) ion-menu {
        display: none !important;
      }
    }
  `,
})
export class DecklistViewVisualPage implements OnDestroy {
  private readonly navigation = inject(NavController);
  private readonly themes = inject(ThemeService);
  /**
   * Set only while this page has its own theme applied, so it doubles as the flag for whether
   * there is something to restore.
   */
  private earlierThemes?: readonly ThemeDefinition[];

  protected readonly arrowBack = arrowBack;
  protected readonly source = new FollowedDeck();
  /**
   * Falls back to the list of decks while no deck is loaded, so the button leads somewhere even
   * after a failed load.
   */
  private readonly backURL = computed(() => {
    const deck = this.source.deck();
    return deck ? getDeckURL(deck) : '/decks';
  });

  ionViewWillEnter(): void {
    // Has to run before the switch below, or the page's own theme would be among those saved.
    // `??=` protects the first list if the page is entered again without having been left.
    this.earlierThemes ??= this.themes.getActiveThemes();
    this.themes.setTheme('embedded');
  }

  ionViewWillLeave(): void {
    // Makes a second call harmless. Without this check, destroying the page after leaving it would
    // remove the themes that the next page is using.
    if (!this.earlierThemes) return;
    this.themes.removeThemes();
    // Only the names are needed to add the themes back, and they are added in the order in which
    // they were listed.
    for (const { name } of this.earlierThemes) this.themes.addTheme(name);
    this.earlierThemes = undefined;
  }

  /**
   * Covers a page that is destroyed without a leave event, which would otherwise keep the whole
   * app in the page's theme.
   */
  ngOnDestroy(): void {
    this.ionViewWillLeave();
  }

  /**
   * Reads the target at the moment of the click, so a deck that loaded in the meantime is taken
   * into account. The navigation promise is deliberately not awaited.
   */
  protected goBack(): void {
    void this.navigation.navigateBack(this.backURL());
  }
}
