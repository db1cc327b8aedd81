/*
 * Lists the top cards of one format and lets the user switch zone and view and filter by type and
 * name. Data runs through a chain of signals: the format triggers the reply, zone and view pick a
 * list from it, and that list is joined with card data, filtered by type, ranked and at last
 * filtered by name. The ranked rows also feed the ownership counts behind the badges. Undefined
 * travels down the whole chain while something is loading, whereas an empty array means that there
 * is nothing to show.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { rxResource, toObservable } from '@angular/core/rxjs-interop';
import type { Routes } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { CardViewerService } from '#cards/components';
import { NeedsService } from '#collection/core';
import { joinedCards, MetagamePagesModule, type WinningCard } from '#metagame/components';
import { MetagameService } from '#metagame/core';
import { PortalContentComponent } from '#navigation';
import { TemplateDetailComponent } from '#shell/frame';
import {
  ChoiceComponent,
  DelayPipe,
  EmptyStateComponent,
  loaded,
  LoadingSpinnerComponent,
  MultiChoiceComponent,
  NavFiltersComponent,
  RefresherHelper,
  RequestFailedComponent,
  SearchBarComponent,
} from '#ui';
import { type Nil, Strings, Time } from '#util';
import { followOwnership } from '../shared/ownership';
import { OwnershipBadgeComponent } from '../shared/ownership-badge-component';
import { formatTitle, normalizeFormat, ShownFormat } from '../shared/shown-format';
import { matchingName, matchingType, mostPlayed } from './top-card-rows';

/**
 * Zones and views serve as keys into the reply, which is read as reply[format][zone][view], so
 * their spelling has to match the loaded data.
 */
const ZONES = ['main', 'sb'] as const;
const VIEWS = ['top', 'quads'] as const;
const TYPES = ['Artifact', 'Creature', 'Enchantment', 'Instant', 'Sorcery', 'Planeswalker', 'Land'];

/** The most played cards of the shown format, with what the user owns of each. */
@Component({
  selector: 'app-metagame-top-cards',
  imports: [
    AsyncPipe,
    ChoiceComponent,
    DelayPipe,
    EmptyStateComponent,
    LoadingSpinnerComponent,
    MetagamePagesModule,
    MultiChoiceComponent,
    NavFiltersComponent,
    OwnershipBadgeComponent,
    PortalContentComponent,
    RequestFailedComponent,
    SearchBarComponent,
    TemplateDetailComponent,
  ],
  templateUrl: './metagame-top-cards-page.html',
})
export class MetagameTopCardsPage {
  private readonly metagame = inject(MetagameService);
  private readonly needs = inject(NeedsService);
  private readonly viewer = inject(CardViewerService);

  protected readonly zones = ZONES;
  protected readonly views = VIEWS;
  protected readonly types = TYPES;
  protected readonly formatTitle = formatTitle;
  protected readonly zoneText = (zone: string) => (zone === 'sb' ? 'SB' : 'Main');

  protected readonly format = new ShownFormat();
  protected readonly selectedZone = signal<(typeof ZONES)[number]>('main');
  protected readonly selectedView = signal<(typeof VIEWS)[number]>('top');
  protected readonly selectedTypes = signal<readonly string[]>([]);
  private readonly filterTerm = signal('');

  /**
   * While the format is undefined the resource stays idle, so no request goes out before the
   * format is known. A new format loads a new reply.
   */
  private readonly reply = loaded(
    rxResource({
      params: this.format.value,
      stream: ({ params: format }) => this.metagame.loadTopCards(format),
    }),
  );
  private readonly cards = joinedCards(
    () => {
      // Undefined means still loading. Once a reply is there, a format, zone or view that it lacks
      // gives an empty list instead, so the page does not wait forever.
      const reply = this.reply.value();
      const zone = reply?.[this.format.value() ?? '']?.[this.selectedZone()];
      return reply && (zone?.[this.selectedView()] ?? []);
    },
    { maxAgeMillis: 5 * Time.HOUR },
  );
  /**
   * Types are filtered before mostPlayed cuts the list to 150 rows. Of 400 cards with 200
   * creatures, choosing Creature thus shows the 150 most played creatures, not just the few among
   * the overall top 150.
   */
  private readonly ranked = computed(() => {
    const cards = this.cards.value();
    return cards && mostPlayed(matchingType(cards, this.selectedTypes()));
  });
  /**
   * The name is matched after the cut, so a search finds only cards that are among the ranked
   * rows.
   */
  protected readonly visibleCards = computed(() => {
    const cards = this.ranked();
    return cards && matchingName(cards, this.filterTerm());
  });

  /**
   * Format, zone and view choose a list rather than narrow it, so they don't count as filters.
   */
  protected readonly isFiltered = computed(
    () => !!this.filterTerm() || this.selectedTypes().length > 0,
  );

  /**
   * In order of dependency: the reply needs the format, and the cards need the reply.
   */
  private readonly loads = [this.format, this.reply, this.cards];
  protected readonly hasFailed = computed(() => this.loads.some((load) => load.hasFailed()));

  // Counted before the name filter, so that typing counts nothing anew.
  private readonly ranked$ = toObservable(this.ranked);
  protected readonly ownership = followOwnership(
    this.needs.getOwnedCards$(this.ranked$),
    this.needs.getOwnedDeckCards$(this.ranked$),
    this.needs.calculateNeeded$(this.ranked$),
  );

  /** Loads again what has failed; else renews an expired cache entry, and the rows stay. */
  async refresh(event?: Event): Promise<void> {
    // With no format yet, or after a failure, there is no work to wait for, and the retries below
    // do the loading.
    const format = this.format.value();
    const work = format && !this.hasFailed() && firstValueFrom(this.metagame.loadTopCards(format));
    for (const load of this.loads) load.retry();
    // A failed renewal is swallowed, so the promise that the caller gets does not reject for it.
    await RefresherHelper.handle<unknown>(event, work).catch(() => undefined);
  }

  /**
   * Writes the preference and sets no signal here; the page follows what ShownFormat delivers.
   * Null becomes "standard", and " Modern " equals a shown "modern", so nothing is saved for it.
   */
  selectFormat(format: string | Nil): void {
    const selectedFormat = normalizeFormat(format);
    if (selectedFormat !== this.format.value()) this.metagame.updatePrefs({ selectedFormat });
  }

  selectZone(zone: (typeof ZONES)[number] = 'main'): void {
    this.selectedZone.set(zone);
  }

  selectView(view: (typeof VIEWS)[number] = 'top'): void {
    this.selectedView.set(view);
  }

  /**
   * An empty list, also the default, turns the type filter off, and matchingType then leaves out
   * the basic lands.
   */
  selectTypes(types: readonly string[] = []): void {
    this.selectedTypes.set(types);
  }

  updateFilterTerm(text: string | Nil): void {
    this.filterTerm.set(Strings.sanitizeQuotes(text?.trim() ?? ''));
  }

  async viewCardDetails(card: WinningCard): Promise<void> {
    await this.viewer.viewFullImage(card);
  }
}

export const MetagameCardsPageModule: Routes = [{ path: '', component: MetagameTopCardsPage }];
