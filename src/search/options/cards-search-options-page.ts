/*
 * Draws the filter widgets in a general and an advanced section, next to a help section, and
 * writes the exact-name and unique settings itself. Values flow one way: the page reads the
 * current filters as signals from CardsQuery, and changes go through CardsService, after which the
 * signals bring them back. The scope decides whose filters these are, the global ones or those of
 * the registered provider. The section shown follows the route's query until the user picks
 * another.
 */
import { Component, computed, inject, linkedSignal, viewChild } from '@angular/core';
import { rxResource, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { helpCircleOutline, informationCircle, linkOutline, unlinkOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { TemplateDetailComponent } from '#shell/frame';
import { NamedOutletService, PortalOutletComponent } from '#navigation';
import { CardGroupHeaderComponent, CurrencyButtonComponent, sortModeText } from '#cards/components';
import { CARD_SORT_MODES, CardsQuery, CardsService } from '#cards/core';
import { signalOf } from '#platform';
import {
  AfterViewInitDirective,
  ChoiceComponent,
  DebouncedClickDirective,
  HintsService,
  ignoreCancel,
  LoadingSpinnerComponent,
  NotificationBlockComponent,
  PromptsService,
  RequestFailedComponent,
  TooltipDirective,
} from '#ui';
import { withBoolean, withCombinator } from './filter-entries';
import { ADVANCED_WIDGETS, GENERAL_WIDGETS } from './filter-widgets';
import { SearchHelpComponent } from './help/search-help-component';
import { FilterSectionComponent } from './widgets/filter-section-component';

/**
 * The type is derived from this list and toSegment() checks against it, so a new section has to be
 * added here first.
 */
const SEGMENTS = ['general', 'advanced', 'help'] as const;
type Segment = (typeof SEGMENTS)[number];

const LINK_HINT = 'linked_search_filters_toggle_10';
const LINK_HINT_DELAY_MS = 500;

/** Edits the filters of every card search. It never searches: the pages that do follow the filters. */
@Component({
  selector: 'app-cards-search-options',
  imports: [
    AfterViewInitDirective,
    CardGroupHeaderComponent,
    ChoiceComponent,
    CurrencyButtonComponent,
    DebouncedClickDirective,
    FilterSectionComponent,
    IonButton,
    IonIcon,
    IonItem,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    IonToggle,
    IonToolbar,
    LoadingSpinnerComponent,
    NotificationBlockComponent,
    PortalOutletComponent,
    RequestFailedComponent,
    SearchHelpComponent,
    TemplateDetailComponent,
    TooltipDirective,
  ],
  templateUrl: './cards-search-options-page.html',
  styleUrl: './cards-search-options-page.css',
})
export class CardsSearchOptionsPage {
  private readonly query = inject(CardsQuery);
  private readonly prompts = inject(PromptsService);
  private readonly hints = inject(HintsService);
  protected readonly catalogue = inject(CardsService);
  protected readonly outlets = inject(NamedOutletService);
  /**
   * Required, so it can be read only once the view exists; goTo() must not be called from the
   * constructor.
   */
  private readonly frame = viewChild.required(TemplateDetailComponent);

  protected readonly generalWidgets = GENERAL_WIDGETS;
  protected readonly advancedWidgets = ADVANCED_WIDGETS;
  protected readonly sortModes = CARD_SORT_MODES;
  protected readonly sortText = sortModeText;

  /**
   * An absent or unknown name in the query becomes undefined, which the next signal takes as no
   * request.
   */
  private readonly askedSegment = toSignal(
    inject(ActivatedRoute).queryParamMap.pipe(map((query) => toSegment(query.get('segment')))),
  );
  protected readonly segment = linkedSignal<Segment | undefined, Segment>({
    source: this.askedSegment,
    // Runs again when the query asks for something else. If it then asks for nothing, the current
    // section stays: after "help", a query without a segment leaves "help" open. The first time
    // without a request gives "general".
    computation: (asked, previous) => asked ?? previous?.value ?? 'general',
  });

  private readonly active = this.catalogue.getActiveFilterGroups$();
  /**
   * The flags are undefined until their streams first emit, so they must be read as falsy, not
   * compared with false.
   */
  protected readonly sections = [
    { value: 'general', label: 'General', isActive: toSignal(this.active.general$) },
    { value: 'advanced', label: 'Advanced', isActive: toSignal(this.active.advanced$) },
  ];

  /**
   * Without params the load starts as soon as the page is created.
   */
  protected readonly allowed = rxResource({ stream: () => this.catalogue.loadAllowedValues() });
  protected readonly selected = signalOf(this.query.selectSearchFiltersCurrent$);
  protected readonly visibility = signalOf(this.catalogue.getFilterVisibility$());
  protected readonly sortByMode = toSignal(this.query.selectSortByMode$);

  /** The open deck or binder, which can keep filters of its own. */
  protected readonly provider = toSignal(this.query.filterStorageProvider$);
  private readonly scope = toSignal(this.query.selectSearchFiltersScope$);
  protected readonly isLinked = computed(() => this.scope() === 'global');
  /**
   * A provider labelled "This Binder" shows as "Linked" while the scope is global and as "This
   * Binder" once it is not. One without a label shows "Un-Linked".
   */
  protected readonly scopeLabel = computed(() => {
    const provider = this.provider();
    if (!provider) return 'Search';
    return this.isLinked() ? 'Linked' : provider.label || 'Un-Linked';
  });

  constructor() {
    addIcons({ helpCircleOutline, informationCircle, linkOutline, unlinkOutline });
  }

  /** The sections share one scrolling element, so each would begin where the last was left. */
  goTo(segment: unknown, { duration = 0 } = {}): void {
    // The value comes in untyped from the control, and one that names no section leaves the
    // current section as it is.
    this.segment.update((current) => toSegment(segment) ?? current);
    void this.frame().scrollToTop({ duration });
  }

  async toggleSearchFiltersScope(): Promise<void> {
    // Without a provider there are no other filters to switch to, so the click ends here without a
    // message.
    if (!this.provider()) return;
    const scope = await this.catalogue.toggleSearchFiltersScope();
    // Read again after the wait, as the provider may have gone by then. The label is lowered to
    // fit mid-sentence: "Using this binder's filters."
    const owner = this.provider()?.label?.toLowerCase() || 'this screen';
    const message =
      scope === 'global'
        ? 'Search filters on all screens are LINKED. (Using global filters.)'
        : `Search filters are UN-LINKED. (Using ${owner}'s filters.)`;
    await this.prompts.notifyMessage({ message, closeButton: true });
  }

  /**
   * ignoreCancel stands as the second argument of then(), so it handles a refused prompt but not a
   * failure of the reset itself, which still reaches the caller.
   */
  resetSearchFilters(): Promise<void> {
    return this.prompts
      .verifyProceed({ message: 'Your search filters will be reset.' })
      .then(() => this.catalogue.resetSearchFilters(), ignoreCancel);
  }

  /**
   * Switching off stores a null combinator instead of removing the entry, so a name value already
   * typed survives along with its type.
   */
  protected setExactName(on: boolean): void {
    const name = withCombinator('settings', on ? 'only' : null, this.selected()['name']);
    this.catalogue.updateSearchFilters({ name });
  }

  /**
   * Off is stored as the value false; the entry stays in the settings group.
   */
  protected setUnique(on: boolean): void {
    const unique = withBoolean('settings', on, this.selected()['unique']);
    this.catalogue.updateSearchFilters({ unique });
  }

  /**
   * Showing and dismissing must use the same key, or the hint would not be recognised as the one
   * dismissed.
   */
  protected showLinkHint(tooltip: TooltipDirective): void {
    void this.hints.showTooltip(LINK_HINT, tooltip, LINK_HINT_DELAY_MS);
  }

  protected dismissLinkHint(): void {
    void this.hints.dismiss(LINK_HINT);
  }
}

/**
 * Compares strictly, so null, undefined and names in another case all give undefined.
 */
function toSegment(value: unknown): Segment | undefined {
  return SEGMENTS.find((segment) => segment === value);
}
