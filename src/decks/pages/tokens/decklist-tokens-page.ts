/*
 * Turns the routed deck into the tokens that its main deck and sideboard make, and hands those
 * tokens on to be added, bought or shared. The populated deck yields entries, the entries yield
 * token ids, CardPopulater fetches the records for those ids, and toTokenGroups sorts the records
 * under their makers. The bulk actions work on one flat list of these tokens, and first pass
 * through mayHandOver, which asks about cards that are not loaded.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addOutline, cartOutline } from 'ionicons/icons';
import { catchError, distinctUntilChanged, map, of, startWith, switchMap, tap } from 'rxjs';
import {
  CardActionsService,
  CardListItemComponent,
  CardViewerService,
  PURCHASE_VENDORS,
  ShareEntries,
} from '#cards/components';
import { type Card, CardPopulater } from '#cards/core';
import { BinderSharer, CardAddToMenuService } from '#collection/actions';
import { RoutedDeck, UnloadedCardsComponent } from '#decks/components';
import { getDeckName, getDeckNameURL, PLAYED_ZONES, type PopulatedDeckCard } from '#decks/core';
import { confirmUnloaded, countUnloaded } from '#decks/sharing';
import { TemplateDetailComponent } from '#shell/frame';
import {
  DebouncedClickDirective,
  LoadingSpinnerComponent,
  NotificationBlockComponent,
  PromptsService,
  RequestFailedComponent,
  SegmentBarComponent,
} from '#ui';
import { equal, shareDistinct } from '#util';
import { DeckStatusComponent } from '../deck-status-component';
import { possibleSourcesOf, tokenIdsOf, toTokenGroups } from './token-groups';

/** The tokens and emblems that a deck's cards make. */
@Component({
  selector: 'app-decklist-tokens',
  imports: [
    CardListItemComponent,
    DebouncedClickDirective,
    DeckStatusComponent,
    IonButton,
    IonIcon,
    LoadingSpinnerComponent,
    NotificationBlockComponent,
    RequestFailedComponent,
    SegmentBarComponent,
    TemplateDetailComponent,
    UnloadedCardsComponent,
  ],
  templateUrl: './decklist-tokens-page.html',
  styleUrl: '../side-page.css',
  styles: `
    section {
      margin: var(--q-2) var(--q-1);
    }
    .tokens {
      margin-inline-start: var(--q-6);
      border-inline-start: 2px solid var(--q-line-strong);
    }
    small {
      color: var(--q-text-2);
      font-size: var(--q-type-small);
    }
  `,
})
export class DecklistTokensPage {
  private readonly addToMenu = inject(CardAddToMenuService);
  private readonly cardActions = inject(CardActionsService);
  private readonly populater = inject(CardPopulater);
  private readonly prompts = inject(PromptsService);
  private readonly sharer = inject(BinderSharer);
  protected readonly viewer = inject(CardViewerService);
  protected readonly shareIcon = inject(ShareEntries).icon;
  protected readonly routed = new RoutedDeck();

  /**
   * Shared because both the count of unloaded cards and the groups read it, so one populated deck
   * serves the two.
   */
  private readonly populated$ = this.routed.populated$().pipe(shareDistinct());
  protected readonly unloaded = toSignal(
    this.populated$.pipe(map((deck) => (deck ? countUnloaded(deck, PLAYED_ZONES) : 0))),
    { initialValue: 0 },
  );
  /** The catalogue may lack a token. Only a failed request is worth another try. */
  protected readonly hasFailed = signal(false);
  /** Nothing until the deck's cards are known. A change of quantities alone leaves them. */
  protected readonly groups = toSignal(
    this.populated$.pipe(
      map((deck) => deck && possibleSourcesOf(deck)),
      distinctUntilChanged(equal, (entries) => entries && oracleIdsOf(entries)),
      switchMap((entries) => (entries ? this.loadGroups(entries) : of(undefined))),
    ),
  );
  /**
   * Empty until the groups are there. A token counts once for each card that makes it: if two
   * cards make the same Goblin, it is listed twice, each time with quantity 1.
   */
  private readonly tokens = computed(() =>
    (this.groups() ?? []).flatMap(({ tokens }) => tokens.map((one) => ({ ...one, quantity: 1 }))),
  );

  constructor() {
    // The card menu below refers to its icon by the text 'add-outline', which resolves only once
    // the icon is registered.
    addIcons({ addOutline, cartOutline });
  }

  /** "Token Creature — Goblin [1/1]" */
  protected describe(token: Card): string {
    // Only the first face is read. A card without faces gives an empty text, and an emblem gives
    // its bare type line, since the brackets are for creatures.
    const { type_line = '', power, toughness } = token.card_faces?.[0] ?? {};
    return type_line.includes('Creature') ? `${type_line} [${power}/${toughness}]` : type_line;
  }

  protected async showAddToMenu(): Promise<void> {
    // The tokens are read after the answer, so groups that arrive while the prompt is open are
    // included.
    if (await this.mayHandOver()) await this.addToMenu.showAddToMenu(this.tokens());
  }

  protected async purchaseCards(): Promise<void> {
    // Read before the wait, so the tracking fields describe the deck that was shown at the click.
    // It may be undefined, hence the optional access below.
    const deck = this.routed.deck();
    if (!(await this.mayHandOver())) return;
    await this.cardActions.showBulkPurchaseMenu(this.tokens(), {
      showSellOptions: false,
      strictVersions: true,
      showVendors: PURCHASE_VENDORS.filter((vendor) => vendor !== 'cardhoarder'),
      trackingCategory: 'tokens-actions',
      trackingId: deck?.id,
      trackingLabel: deck?.format,
      trackingReference: getDeckNameURL(deck),
      trackingVersion: deck?.version,
    });
  }

  protected async shareCards(): Promise<void> {
    if (!(await this.mayHandOver())) return;
    await this.sharer.shareCardListCSV(this.tokens(), {
      dialogTitle: 'Share Tokens',
      title: `Tokens - ${getDeckName(this.routed.deck())}`,
    });
  }

  /**
   * Acts on one token that is already loaded, so it skips the question about unloaded cards. The
   * handler reuses the event for the second menu.
   */
  protected showCardMenu(token: Card, event: Event): void {
    const handler = () => this.addToMenu.showAddToMenu(token, { event });
    void this.cardActions.showCardMenu(token, event, {
      buttons: [{ text: 'Add to Deck / Binder', icon: 'add-outline', handler }],
      share: { includeRulings: false },
    });
  }

  /**
   * Resolves to false when the action must stop. The count covers PLAYED_ZONES, the same zones
   * that possibleSourcesOf reads.
   */
  private mayHandOver(): Promise<boolean> {
    return confirmUnloaded(this.prompts, this.unloaded());
  }

  /**
   * Loads at once because of startWith, and again whenever the populater signals a retry. A retry
   * clears the failure flag first and drops an attempt that is still running. The entries are
   * passed along so that the records can be matched with their makers.
   */
  private loadGroups(entries: readonly PopulatedDeckCard[]) {
    const ids = entries.flatMap(tokenIdsOf);
    return this.populater.retries$.pipe(
      startWith(null),
      tap(() => this.hasFailed.set(false)),
      switchMap(() =>
        this.populater.populate(ids, { strict: true }).pipe(
          catchError(() => {
            // The error is caught inside the inner stream, so the outer one stays alive for the
            // next retry. Meanwhile the page shows what can be found locally.
            this.hasFailed.set(true);
            return this.populater.populate(ids, { localOnly: true });
          }),
        ),
      ),
      map((records) => toTokenGroups(entries, records)),
    );
  }
}

/**
 * The page opens with or without a deck id in the path.
 */
export const DecklistTokensPageModule: Routes = ['', ':id'].map((path) => ({
  path,
  component: DecklistTokensPage,
}));

/**
 * Gives a key for comparing two states of the deck. Duplicates and order drop out: entries b, a, b
 * and entries a, b both give [a, b], so moving a copy to the sideboard does not load the tokens
 * again.
 */
function oracleIdsOf(entries: readonly PopulatedDeckCard[]): string[] {
  return [...new Set(entries.map(({ oracle_id }) => oracle_id))].sort();
}
