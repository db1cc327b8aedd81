/*
 * Switches between the deck's zones, shows their counts and offers the button for adding cards.
 * The zone and the kind of ideas are kept in DeckView, and the term and the focus in the
 * DeckSearch passed in, so this component mostly translates taps into calls on those two and on
 * DeckCommands. It also shows a hint on the add button a while after the first render.
 */
import { afterNextRender, Component, computed, inject, input, viewChild } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { addIcons } from 'ionicons';
import {
  addOutline,
  cartOutline,
  chevronDown,
  cloudDownloadOutline,
  ellipsisHorizontal,
  ellipsisVertical,
  refresh,
} from 'ionicons/icons';
import { of, switchMap } from 'rxjs';
import { DeckActionsService } from '#decks/actions';
import { DECK_DISPLAY_MODES, DecksService, type WorkZone } from '#decks/core';
import { NamedRouterLink, NamedRouterLinkActive } from '#navigation';
import {
  ChoiceComponent,
  HintsService,
  ScopedTimer,
  TitleCasePipe,
  TooltipDirective,
  TourStepDirective,
} from '#ui';
import { DeckCommands } from '../page/deck-commands';
import { DeckView, type IdeasSegment } from '../page/deck-view';
import type { DeckSearch } from '../search/deck-search';
import { countBadge } from './count-badge';
import { ValidationIndicatorComponent } from './validation-indicator-component';

const ADD_HINT = 'add_cards_button_0';
const ADD_HINT_DELAY_MS = 1500;

/** The tabs of the zones with their counts, and below them, in the ideas, the two kinds of those. */
@Component({
  selector: 'qv-zone-toolbar',
  imports: [
    ChoiceComponent,
    IonButton,
    IonIcon,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    NamedRouterLink,
    NamedRouterLinkActive,
    TitleCasePipe,
    TooltipDirective,
    TourStepDirective,
    ValidationIndicatorComponent,
  ],
  templateUrl: './zone-toolbar-component.html',
  styleUrl: './zone-toolbar-component.css',
})
export class ZoneToolbarComponent {
  readonly search = input.required<DeckSearch>();
  readonly narrow = input(false);

  private readonly hints = inject(HintsService);
  /**
   * Read as the tooltip directive rather than the element, since that is what the hints service
   * takes. Undefined while the template doesn't render the button.
   */
  private readonly addHint = viewChild('addHint', { read: TooltipDirective });

  protected readonly actions = inject(DeckActionsService);
  protected readonly commands = inject(DeckCommands);
  protected readonly decks = inject(DecksService);
  protected readonly view = inject(DeckView);
  protected readonly displayModes = DECK_DISPLAY_MODES;

  /**
   * Until the counts are there each zone has 0. The badge is false until the deck is loaded, so
   * that this provisional 0 isn't shown as if it were real.
   */
  protected readonly segments = computed(() =>
    this.view.zoneSegments().map((segment) => {
      const count = this.view.counts()?.[segment.zone] ?? 0;
      return { ...segment, count, badge: this.view.isLoaded() && countBadge(segment, count) };
    }),
  );

  /**
   * The bar arrives late and may be replaced, so it is followed as a stream: `switchMap` drops the
   * old bar's focus for the new one's, and no bar counts as not focused. The signal is undefined
   * before the first emission, which its reader treats as false.
   */
  private readonly isSearchFocused = toSignal(
    toObservable(computed(() => this.search().searchbar())).pipe(
      switchMap((bar) => bar?.focused$ ?? of(false)),
    ),
  );
  /**
   * The plus stays unless the deck is being edited with the field in focus. In that case a typed
   * term gives the refresh icon and an empty field the chevron. `handleAddCardsTapped` relies on
   * these names.
   */
  protected readonly addIcon = computed(() => {
    if (!this.isSearchFocused() || !this.view.editing()) return 'add-outline';
    return this.search().term() ? 'refresh' : 'chevron-down';
  });

  constructor() {
    addIcons({ addOutline, cartOutline, chevronDown, cloudDownloadOutline });
    addIcons({ ellipsisHorizontal, ellipsisVertical, refresh });
    const pause = new ScopedTimer();
    afterNextRender(() =>
      pause.start(ADD_HINT_DELAY_MS, () => {
        // Looked up when the time is over, not when the timer starts, because the button may have
        // come or gone in those 1500 ms.
        const tooltip = this.addHint();
        if (tooltip) void this.hints.showTooltip(ADD_HINT, tooltip);
      }),
    );
  }

  /**
   * The segment's event value is untyped, and the cast checks nothing at run time. The template
   * must offer only values that are zones.
   */
  protected updateActiveZone(zone: unknown): void {
    this.search().scrollToTop();
    this.view.setZone(zone as WorkZone);
  }

  protected updateIdeasSegment(segment: unknown): void {
    this.view.ideasSegment.set(segment as IdeasSegment);
  }

  /**
   * The icon is checked first because clearing the term changes it. "refresh" means a term is
   * there, which is dropped to make way for the next one. Unlocking and focusing follow in every
   * case, also when the deck is already being edited.
   */
  protected handleAddCardsTapped(): void {
    if (this.addIcon() === 'refresh') this.search().resetSearch(false);
    this.commands.unlock();
    this.search().focusSearch();
  }

  protected dismissAddHint(): void {
    void this.hints.dismiss(ADD_HINT);
  }
}
