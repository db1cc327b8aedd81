/*
 * Puts the pieces that surround content on one page: toolbar, filters with search, notices,
 * scrolling panel, flipper, footers and scroll hint. Three signals link them: `term` shows the
 * latest text in the toolbar, `flipped` turns the flipper, and `guarded` decides whether the back
 * button may leave. The block of 2000px makes the content long enough to scroll, which the sticky
 * parts and the scroll hint need. The hint gets its scroll container from the content element
 * through a pipe and sends the content back to the top when tapped.
 */
import { AsyncPipe } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import {
  alertCircleOutline,
  funnel,
  informationCircleOutline,
  options,
  pricetag,
} from 'ionicons/icons';
import {
  FlipperComponent,
  LoadingSpinnerComponent,
  NavFiltersModule,
  NavFooterComponent,
  NotificationBlockComponent,
  ScrollablePanelComponent,
  ScrollHintComponent,
  SearchBarComponent,
  StickyHeaderComponent,
  IonicExtensionsModule,
} from '#ui';

/** What stands around a page's content; `?scroll=overlay` or `none` picks the scrollbar. */
@Component({
  selector: 'app-chrome-page',
  imports: [
    AsyncPipe,
    FlipperComponent,
    IonBackButton,
    IonButton,
    IonContent,
    IonHeader,
    IonToolbar,
    LoadingSpinnerComponent,
    NavFiltersModule,
    NavFooterComponent,
    NotificationBlockComponent,
    ScrollablePanelComponent,
    ScrollHintComponent,
    SearchBarComponent,
    StickyHeaderComponent,
    IonicExtensionsModule,
  ],
  host: { class: 'ion-page' },
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-back-button
          slot="start"
          defaultHref="/prompts"
          (backClicked)="guarded() && $event.detail.cancel()"
        />
        <output>{{ term() }}</output>
        <ion-button slot="end" fill="clear" (click)="guarded.set(false)">Allow leaving</ion-button>
      </ion-toolbar>
    </ion-header>
    <ion-content #content [scrollStyle]="scrollStyle">
      <qv-notification-block icon="information-circle-outline" (dismissed)="term.set('dismissed')">
        <h3>No decks yet</h3>
        <p>Build one, or bring in a list that you already have.</p>
        <ion-button slot="action-start" color="secondary">Import</ion-button>
        <ion-button slot="action-end">New deck</ion-button>
      </qv-notification-block>
      <qv-nav-filters sticky>
        <qv-nav-filters-button slot="start" class="active" icon="funnel" label="Filters" />
        <qv-search-bar
          placeholder="Search & filter"
          [autofocus]="false"
          (valueChanged)="term.set($event)"
        />
        <qv-nav-filters-button slot="end" icon="pricetag" label="Prices" strikethrough />
        <qv-nav-filters-button slot="end" icon="options" label="Sort" [condensed]="false" />
      </qv-nav-filters>
      <qv-notification-block color="warning" icon="alert-circle-outline" iconColor="warning">
        Three cards are not legal in this format.
      </qv-notification-block>
      <qv-notification-block color="secondary"
        >Sign in to keep your decks safe.</qv-notification-block
      >
      <section>
        <qv-scrollable-panel layout="flex" overflow="axis" locked>
          @for (tile of tiles; track tile) {
            <button type="button" class="tile">{{ tile }}</button>
          }
        </qv-scrollable-panel>
      </section>
      <qv-flipper [flipped]="flipped()">
        <ion-button slot="front" color="secondary" (click)="flipped.set(true)"
          >Show back</ion-button
        >
        <ion-button slot="back" color="tertiary" (click)="flipped.set(false)"
          >Show front</ion-button
        >
      </qv-flipper>
      <qv-loading-spinner />
      <qv-nav-footer />
      <div class="long"></div>
      <qv-sticky-header side="bottom" stickyBackground><p>60 cards</p></qv-sticky-header>
      <qv-nav-footer displayMode="policy" />
      <qv-scroll-hint
        [scrollContainer]="content | ionContentScroll | async"
        (tap)="content.scrollToTop()"
      />
    </ion-content>
  `,
  styles: `
    qv-notification-block,
    section,
    p {
      margin: 12px;
    }
    h3,
    qv-notification-block p {
      margin-inline: 0;
    }
    qv-sticky-header p {
      margin: 0;
      padding: 12px;
    }
    .tile {
      flex: none;
      width: 120px;
      height: 60px;
      margin-right: 8px;
      border-radius: 10px;
      background: var(--q-lifted);
      color: inherit;
    }
    .long {
      height: 2000px;
    }
  `,
})
export default class ChromePage {
  /**
   * Read once when the page is created, and null when the URL has no `scroll` parameter. The value
   * goes to the content element as it stands, without a check.
   */
  protected readonly scrollStyle = inject(ActivatedRoute).snapshot.queryParamMap.get('scroll');
  /**
   * Numbers 1 to 20, since the index starts at 0. The tiles don't shrink, and at 120px plus an 8px
   * margin they take 2560px in a row, enough to make the panel scroll on common screens.
   */
  protected readonly tiles = Array.from({ length: 20 }, (_, index) => index + 1);
  /**
   * Has two writers: the search bar sets the text typed, and the first notice sets `dismissed`
   * when it is closed. The later one wins.
   */
  protected readonly term = signal('');
  /**
   * Each side's button sets its own fixed value instead of toggling, so a repeated click on the
   * same side can't turn the flipper back.
   */
  protected readonly flipped = signal(false);
  /**
   * While this is true, a click on the back button is cancelled through the event's detail. The
   * Allow leaving button sets it to false, and nothing here sets it back, so a new instance of the
   * page is needed to guard again.
   */
  protected readonly guarded = signal(true);

  constructor() {
    // The template names icons by string, so they have to be registered before it renders.
    // Ionicons also files each under its dashed form: `alertCircleOutline` is found as
    // `alert-circle-outline`.
    addIcons({ alertCircleOutline, funnel, informationCircleOutline, options, pricetag });
  }
}
