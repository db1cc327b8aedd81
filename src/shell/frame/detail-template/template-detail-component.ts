import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  ViewEncapsulation,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { map, switchMap } from 'rxjs';
import {
  type NamedOutlet,
  NamedOutletService,
  PortalContentComponent,
  PortalOutletComponent,
} from '#navigation';
import {
  BackButtonElementDirective,
  BackgroundImageDirective,
  ContentElementDirective,
  mediaSignal,
  ScrollHintComponent,
  StickyHeaderComponent,
} from '#ui';
import { DomEvents, Timer, type TimerHandle } from '#util';
import { backUrlOf, type BackTarget } from '../frame-url';
import { FrameSlotComponent } from '../frame-slot-component';
import { GESTURE_DELAY, ScrollingFrame } from '../scrolling-frame';
import { SlotHolderDirective } from '../slot-holder-directive';
import { StraySlotsDirective } from '../stray-slots-directive';

const MOBILE = '<md, <hsm';
const SCROLL_DURATION = 300;

function inTitleCase(text: string): string {
  return text.toLowerCase().replace(/(^|\s)\S/gu, (start) => start.toUpperCase());
}

/**
 * The root of a page in the detail or tools outlet: toolbar, scrolling content, sticky bar and
 * footer, for a side panel as for a modal. The page marks each child with a `slot`.
 */
@Component({
  selector: 'qv-template-detail',
  imports: [
    BackButtonElementDirective,
    BackgroundImageDirective,
    ContentElementDirective,
    FrameSlotComponent,
    IonBackButton,
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonIcon,
    IonRefresher,
    IonRefresherContent,
    IonTitle,
    IonToolbar,
    NgTemplateOutlet,
    PortalContentComponent,
    PortalOutletComponent,
    ScrollHintComponent,
    SlotHolderDirective,
    StickyHeaderComponent,
    StraySlotsDirective,
  ],
  templateUrl: './template-detail-component.html',
  styleUrls: ['../frame.css', './template-detail-component.css'],
  encapsulation: ViewEncapsulation.None,
  host: { class: 'qv-template-detail' },
})
export class TemplateDetailComponent extends ScrollingFrame {
  static ID = 0;

  readonly titleCase = input(true, { transform: booleanAttribute });
  readonly toolbarEnabled = input(true, { transform: booleanAttribute });
  readonly toolbarColor = input<string | null | undefined>(null);
  readonly mobileNavButton = input(true, { transform: booleanAttribute });
  /** Turns the close button into a back button. A blank one leaves the previous in place. */
  readonly backHref = input<BackTarget>();
  /** Asked before the page closes. A false-like answer other than nothing keeps it open. */
  readonly beforeDismiss = input<(() => unknown) | null>();
  /** The outlet in which this page lives. */
  readonly outlet = input<NamedOutlet | undefined>('detail');
  readonly expandContentHeight = input(false, { transform: booleanAttribute });
  readonly footerEnabled = input(true, { transform: booleanAttribute });
  /** Lets the header scroll away, if the page has segments and the screen is not tall. */
  readonly scrollHeader = input(false, { transform: booleanAttribute });
  readonly scrollHintEnabled = input(false, { transform: booleanAttribute });

  private readonly router = inject(Router);
  private readonly outlets = inject(NamedOutletService);

  readonly _id = TemplateDetailComponent.ID++;
  readonly isMobile$ = this.media.whenMedia(MOBILE);
  readonly isMobile = mediaSignal(MOBILE);
  readonly isModal$ = toObservable(this.outlet).pipe(
    switchMap((outlet) => this.outlets.isModal$(outlet)),
  );
  readonly isModal = toSignal(this.isModal$, { initialValue: false });
  readonly isPanel$ = this.isModal$.pipe(map((isModal) => !isModal));
  readonly isHeaderScrolling = computed(() => this.scrollHeader() && !this.isTall());

  protected readonly backUrl = linkedSignal<BackTarget, string | null>({
    source: this.backHref,
    computation: (target, previous) => backUrlOf(this.router, target) ?? previous?.value ?? null,
  });
  readonly backHref$ = toObservable(this.backUrl);

  protected readonly title = computed(() => {
    const name = this.name() ?? '';
    return this.titleCase() ? inTitleCase(name) : name;
  });
  /** On a phone the search stands where the thumb is. */
  protected readonly isSearchInFooter = computed(() => this.isMobile() && !this.invertToolbars());

  constructor() {
    super();
    addIcons({ close });
  }

  async dismiss(event?: Event): Promise<void> {
    DomEvents.stopPropagation(event);
    let mayClose: unknown = true;
    try {
      mayClose = (await this.beforeDismiss()?.()) ?? true;
    } finally {
      // A check that fails must not trap the user on the page.
      if (mayClose) await this.outlets.close({ outlet: this.outlet() });
    }
  }

  scrollToTop({ delay = 0, duration = 0 } = {}): TimerHandle<void> {
    return Timer.fn(async () => {
      if (this.life.destroyed || !this.scrollElement()?.scrollTop) return;
      await this.content()?.scrollToTop(duration);
    }, delay);
  }

  handleTitlePressed(event: Event): void {
    if (!this.relay(this.titlePresses, event)) this.scrollBack();
  }

  protected scrollBack(duration = SCROLL_DURATION): void {
    void this.scrollToTop({ delay: GESTURE_DELAY, duration });
  }
}
