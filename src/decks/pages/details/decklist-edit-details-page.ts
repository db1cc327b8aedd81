/*
 * Shows one deck in three segments: its settings, its unsaved changes and its saved versions.
 * Edits go to the DeckDraft, and the comparisons here are computed from its working deck and its
 * saved copy, so they follow both without a manual refresh. DeckDraft and DeckHistory are provided
 * by the component itself, so each page has its own pair and shares the history with the history
 * segment inside it. The routes at the end all lead to this page through the same guard.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { changedDeckSettings, DeckPatch, getCombinedZones, hasSideboard } from '#decks/core';
import { NamedOutletService } from '#navigation';
import { signalOf } from '#platform';
import { CardPickerService } from '#search/picker';
import { TemplateDetailComponent } from '#shell/frame';
import { SyncResolutionButtonComponent, SyncResolutionStatusComponent } from '#shell/services';
import {
  ChoiceRowComponent,
  NotificationBlockComponent,
  SegmentBarComponent,
  SegmentManagerService,
} from '#ui';
import { chooseDeckIcon } from '../form/deck-form';
import { DeckFormRowsComponent } from '../form/deck-form-rows-component';
import { DeckComparisonComponent } from './deck-comparison-component';
import { DeckDraft, type PickedChange } from './deck-draft';
import { DeckEditGuard } from './deck-edit-guard';
import { DeckHistory } from './deck-history';
import { type ComparisonStyle, HistorySegmentComponent } from './history-segment-component';

/** "Details & Changes": a deck's settings, its unsaved changes and its saved versions. */
@Component({
  selector: 'app-decklist-edit-details',
  imports: [
    ChoiceRowComponent,
    DeckComparisonComponent,
    DeckFormRowsComponent,
    HistorySegmentComponent,
    IonButton,
    IonItem,
    IonLabel,
    NotificationBlockComponent,
    SegmentBarComponent,
    SyncResolutionButtonComponent,
    SyncResolutionStatusComponent,
    TemplateDetailComponent,
  ],
  providers: [DeckDraft, DeckHistory, SegmentManagerService],
  templateUrl: './decklist-edit-details-page.html',
  styleUrl: '../side-page.css',
})
export class DecklistEditDetailsPage {
  private readonly access = inject(AccessService);
  private readonly cardPicker = inject(CardPickerService);
  private readonly history = inject(DeckHistory);
  private readonly outlets = inject(NamedOutletService);
  protected readonly draft = inject(DeckDraft);
  protected readonly segments = inject(SegmentManagerService);

  protected readonly segment = signalOf(this.segments.current$);
  protected readonly comparisonStyles: ComparisonStyle[] = ['current', 'original'];
  protected readonly comparisonStyle = signal<ComparisonStyle>('current');
  protected readonly hasSideboard = computed(() => hasSideboard(this.draft.deck()));
  /**
   * Depends on the deck's own `sourceId`, so it is worked out again when the deck changes.
   */
  protected readonly canManagePrivacy = computed(() =>
    this.access.can(ACCESS_ACTIONS.decks.MANAGE_PRIVACY, { userId: this.draft.deck()?.sourceId }),
  );
  /**
   * The edited deck goes first and what it is compared with second, the order in which DeckHistory
   * compares a version with the deck.
   */
  protected readonly diff = computed(() => DeckPatch.diff(this.draft.deck(), this.draft.saved()));
  protected readonly changedSettings = computed(() =>
    changedDeckSettings(this.draft.deck() ?? {}, this.draft.saved() ?? {}).join(', '),
  );

  constructor() {
    this.segments.allow(['general', 'changes', 'history']);
    // Only the ':id/:segment' route names a segment; the fallback serves the two shorter ones.
    this.segments
      .manage(inject(ActivatedRoute).paramMap, { fallback: 'general' })
      .pipe(takeUntilDestroyed())
      .subscribe();
    // The guard has seen the deck in the store, so one that is gone was deleted meanwhile.
    effect(() => {
      // Only the draft's deck should rerun this effect, so signals read while closing are kept out
      // of its dependencies.
      if (!this.draft.deck()) untracked(() => void this.outlets.close());
    });
  }

  protected showSegment(segment: string): void {
    // The comparisons are to include what was typed a moment ago.
    this.draft.current();
    this.segments.set(segment);
  }

  protected async chooseDeckIcon(): Promise<void> {
    // The bare name is the imported function, not this method. It gives undefined when no card
    // with an id was picked, and the icon then stays as it is.
    const featuredCard = await chooseDeckIcon(this.cardPicker, getCombinedZones(this.draft.deck()));
    if (featuredCard) this.draft.edit({ featuredCard });
  }

  protected revert(change: PickedChange): void {
    const saved = this.draft.saved();
    // Uses the same `take` as the history does, but with the saved copy as the source instead of
    // an older version.
    if (saved) this.draft.take(change, saved, 'Reverted');
  }

  protected undoAll(): void {
    this.draft.undoAll();
    // `previewChanges` toggles, but with undefined it closes in either case: an open 'a' becomes
    // undefined, and undefined stays undefined.
    this.history.previewChanges(undefined);
  }
}

export const DecklistEditDetailsPageModule: Routes = ['', ':id', ':id/:segment'].map((path) => ({
  path,
  component: DecklistEditDetailsPage,
  canActivate: [DeckEditGuard],
}));
