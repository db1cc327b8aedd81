/*
 * Assembles the card detail page and holds the little state that its template needs beyond the
 * shared services. The services are provided on the component, so they live as long as the page
 * and its child components inject the same instances. Stepping goes from a shortcut to the
 * stepper, which navigates; the shown segment comes back through the segments service, and a
 * change of it scrolls the frame to the top. Two flags record whether the delayed content may be
 * built and whether the page is scrolled past the image.
 */
import {
  afterNextRender,
  Component,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import type { ScrollCustomEvent } from '@ionic/core/components';
import { addIcons } from 'ionicons';
import { chevronBack, chevronForward } from 'ionicons/icons';
import { TemplateDetailComponent } from '#shell/frame';
import { PortalOutletComponent } from '#navigation';
import { CARD_ASSETS, CardSymbolComponent, SetImgComponent } from '#cards/components';
import { isArenaOnly } from '#cards/core';
import { type Shortcut, ShortcutsComponent } from '#platform';
import { EmptyStateComponent, RequestFailedComponent, ScopedTimer, TitleCasePipe } from '#ui';
import { CardDetail } from './card-detail';
import { CardSegments } from './card-segments';
import { CardStepper } from './card-stepper';
import { CardFooterComponent } from './footer/card-footer-component';
import { PriceStripComponent } from './footer/price-strip-component';
import { GeneralSegmentComponent } from './general/general-segment-component';
import { AmbientLightComponent } from './picture/ambient-light-component';
import { CardPictureComponent } from './picture/card-picture-component';
import { ContentWarning } from './picture/content-warning';
import { RulingsSegmentComponent } from './rulings/rulings-segment-component';
import { CardSynergies } from './synergy/card-synergies';
import { SynergyFiltersComponent } from './synergy/synergy-filters-component';
import { SynergySegmentComponent } from './synergy/synergy-segment-component';
import { CardVersions } from './versions/card-versions';
import { VersionFiltersComponent } from './versions/version-filters-component';
import { VersionsSegmentComponent } from './versions/versions-segment-component';

/** The image is drawn first, and the sheet starts to move, before the rest is built. */
const CONTENT_DELAY = 100;

/** The scroll offset in pixels from which the page counts as scrolled past the image. */
const SCROLLED = 160;

/** One printing of a card, in the detail outlet. Its parts share the page's own services. */
@Component({
  selector: 'app-cards-detail',
  imports: [
    AmbientLightComponent,
    CardFooterComponent,
    CardPictureComponent,
    CardSymbolComponent,
    EmptyStateComponent,
    GeneralSegmentComponent,
    IonButton,
    IonIcon,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    PortalOutletComponent,
    PriceStripComponent,
    RequestFailedComponent,
    RulingsSegmentComponent,
    SetImgComponent,
    ShortcutsComponent,
    SynergyFiltersComponent,
    SynergySegmentComponent,
    TemplateDetailComponent,
    TitleCasePipe,
    VersionFiltersComponent,
    VersionsSegmentComponent,
  ],
  providers: [CardDetail, CardSegments, CardStepper, CardSynergies, CardVersions, ContentWarning],
  templateUrl: './cards-detail-page.html',
  styleUrls: ['./section.css', './cards-detail-page.css'],
})
export class CardsDetailPage {
  protected readonly detail = inject(CardDetail);
  protected readonly segments = inject(CardSegments);
  protected readonly stepper = inject(CardStepper);
  /**
   * Undefined until the view has been created, hence the optional call in the effect below.
   */
  private readonly frame = viewChild(TemplateDetailComponent);

  protected readonly arenaLogo = CARD_ASSETS.arenaLogo;
  /**
   * A template reaches only members of its class, so the imported function is exposed as one.
   */
  protected readonly isArenaOnly = isArenaOnly;
  /**
   * Goes from false to true once and is not reset when another segment is shown.
   */
  protected readonly isSettled = signal(false);
  protected readonly isScrolled = signal(false);
  /**
   * The face's name is used only once the status is ready. Any status other than ready or loading
   * gets the neutral title, so a failed request doesn't go on claiming to load.
   */
  protected readonly title = computed(() => {
    const status = this.detail.status();
    if (status === 'ready') return this.detail.faceName();
    return status === 'loading' ? 'Loading...' : 'Card Details';
  });

  /**
   * Neither command checks whether there is a neighbour: the stepper ignores a step past either
   * end and limits how fast steps follow each other.
   */
  protected readonly shortcuts = [
    shortcut('[', 'View previous card in list', () => this.stepper.listPrev()),
    shortcut(']', 'View next card in list', () => this.stepper.listNext()),
  ];

  constructor() {
    addIcons({ chevronBack, chevronForward });
    // Building the page takes much of the delay, and on a slow device all of it.
    const settling = new ScopedTimer();
    // The delay counts from the end of the first render, not from construction, so the first
    // picture is out before the remaining content is built, however long that render took.
    afterNextRender(() => settling.start(CONTENT_DELAY, () => this.isSettled.set(true)));
    // The bare read of the segment is what makes the effect run again when it changes. The frame
    // is read untracked, or its arrival alone would also cause a scroll. A fallback to the general
    // segment counts as a change too.
    effect(() => {
      this.segments.segment();
      void untracked(this.frame)?.scrollToTop({ delay: 100, duration: 300 });
    });
  }

  /**
   * Called for each scroll event, but setting a signal to the value it already has notifies
   * nobody, so dependants update only when the threshold is crossed.
   */
  protected noteScroll({ detail }: ScrollCustomEvent): void {
    this.isScrolled.set(detail.scrollTop > SCROLLED);
  }
}

function shortcut(key: string, description: string, step: () => void): Shortcut {
  // Stopping propagation keeps handlers further up from acting on the same key press.
  const command = (event: Event) => {
    event.stopPropagation();
    step();
  };
  return { key, label: 'Card Details', description, preventDefault: true, command };
}
