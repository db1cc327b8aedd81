/*
 * Puts the deck's tools into segments, with a footer that adds, buys or shares cards. The page
 * provides its own DeckToolsState, so the segments inside it and the footer see the same deck,
 * needed cards and selection. Each footer action goes through performBulkOperation, which settles
 * what to act on, asks about unloaded cards where that matters, and then runs the action's
 * callback.
 */
import { Component, computed, inject } from '@angular/core';
import type { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addOutline, cartOutline, trash } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { ShareEntries } from '#cards/components';
import { BinderSharer, CardAddToMenuService } from '#collection/actions';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { DeckActionsService } from '#decks/actions';
import { type DeckLike, getDeckName, PLAYED_ZONES, type PopulatedDeckCard } from '#decks/core';
import { confirmUnloaded, countUnloaded } from '#decks/sharing';
import { TemplateDetailComponent } from '#shell/frame';
import { DebouncedClickDirective, PromptsService, SegmentBarComponent } from '#ui';
import { DeckStatusComponent } from '../deck-status-component';
import { DeckToolsState } from './deck-tools-state';
import { DisplaySegmentComponent } from './display-segment-component';
import { GeneralSegmentComponent } from './general-segment-component';
import { GroupsSegmentComponent } from './groups-segment-component';
import { bulkCardsOf, countNeeded, NOTHING_SELECTED } from './needed-cards';
import { NeededSegmentComponent } from './needed-segment-component';

/** "Tools & Settings": the side page of one deck. */
@Component({
  selector: 'app-decklist-tools',
  imports: [
    DebouncedClickDirective,
    DeckStatusComponent,
    DisplaySegmentComponent,
    GeneralSegmentComponent,
    GroupsSegmentComponent,
    IonButton,
    IonIcon,
    NeededSegmentComponent,
    SegmentBarComponent,
    TemplateDetailComponent,
  ],
  providers: [DeckToolsState],
  templateUrl: './decklist-tools-page.html',
  styleUrl: '../side-page.css',
})
export class DecklistToolsPage {
  private readonly access = inject(AccessService);
  private readonly actions = inject(DeckActionsService);
  private readonly addToMenu = inject(CardAddToMenuService);
  private readonly prompts = inject(PromptsService);
  private readonly sharer = inject(BinderSharer);
  protected readonly state = inject(DeckToolsState);
  protected readonly shareIcon = inject(ShareEntries).icon;

  protected readonly canGroup = computed(() =>
    this.access.can(ACCESS_ACTIONS.decks.GROUP_CARDS_BY_TAGS),
  );
  /**
   * False while the needs are still unknown. Unloaded cards count too: with nothing needed so far
   * but 3 cards not loaded, this is true, because the result is not complete.
   */
  protected readonly needsCards = computed(() => {
    const needed = this.state.needed();
    return !!needed && !!(countNeeded(needed) || needed.arena?.length || needed.unloaded);
  });
  /**
   * A selection outlives a switch to another segment, where targets is undefined and the footer
   * acts on the whole deck. The count alone would therefore not do.
   */
  private readonly actsOnSelection = computed(
    () => !!this.state.targets() && this.state.selectedCount() > 0,
  );
  /** The word in the footer's buttons for what they act on. */
  protected readonly subject = computed(() => {
    // With 2 cards selected in the needed segment the word is empty; with none selected it is
    // 'needed'; in the other segments it is 'deck'.
    if (this.actsOnSelection()) return '';
    return this.state.targets() ? 'needed' : 'deck';
  });

  constructor() {
    addIcons({ addOutline, cartOutline, trash });
  }

  protected showAddToMenu(): Promise<void> {
    // Kept from before the menu opens, because adding the cards clears the selection and an undo
    // has to bring this one back.
    const selection = this.state.selection();
    return this.performBulkOperation(({ id }, cards) =>
      this.addToMenu.showAddToMenu(cards, {
        origin: { id },
        onAdd: () => this.state.setMissingWantedSelected(NOTHING_SELECTED),
        onUndo: () => this.state.setMissingWantedSelected(selection),
      }),
    );
  }

  protected purchaseCards(): Promise<void> {
    // Read at the click, before the waits in performBulkOperation, so a later change of the
    // selection does not alter it.
    const optimize = !this.state.selectedCount();
    return this.performBulkOperation((deck, cards) =>
      this.actions.showBulkPurchaseMenu(deck, cards, { optimize }),
    );
  }

  protected shareCards(): Promise<void> {
    return this.performBulkOperation((deck, cards) =>
      this.sharer.shareCardListCSV(cards, {
        dialogTitle: 'Share Needed / Wanted Cards',
        title: `Needed Cards - ${getDeckName(deck)}`,
      }),
    );
  }

  /**
   * Runs the operation on the selection, the needed cards or the whole deck. Without a deck, or
   * after a refusal at the prompt, it ends and the operation is not called.
   */
  private async performBulkOperation(
    operation: (deck: DeckLike & { id: string }, cards: PopulatedDeckCard[]) => Promise<unknown>,
  ): Promise<void> {
    // Both are taken before the first wait, so they describe the same moment even if the user
    // changes segment or selection meanwhile.
    const [targets, isSelection] = [this.state.targets(), this.actsOnSelection()];
    const deck = await firstValueFrom(this.state.routed.populated$());
    if (!deck) return;
    // The needed cards lack what was not loaded when they were counted, even if it is by now.
    const uncounted = targets ? (this.state.needed()?.unloaded ?? 0) : 0;
    // The larger number, not the sum, since the same card can be in both counts: 2 unloaded now
    // and 3 when the needs were counted give 3.
    const unloaded = Math.max(countUnloaded(deck, PLAYED_ZONES), uncounted);
    // A selection consists of cards the user picked, so unloaded cards leave no gap in it and no
    // question is asked.
    if (!isSelection && !(await confirmUnloaded(this.prompts, unloaded))) return;
    // The operation gets the cards twice: as one merged list, and by zone inside the deck object.
    const { merged, ...zones } = bulkCardsOf(deck, targets);
    await operation({ id: deck.id, name: deck.name || 'unknown', ...zones }, merged);
  }
}

/**
 * The optional segment in the path is read by DeckToolsState, which switches to it.
 */
export const DecklistToolsPageModule: Routes = ['', ':id', ':id/:segment'].map((path) => ({
  path,
  component: DecklistToolsPage,
}));
