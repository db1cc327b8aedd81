/*
 * Lets the user put cards into slots, rate them together and save the result. The page provides
 * the draft, the history and the route state itself, so the components inside it share the same
 * instances, and these end with the page. Edits go to the draft, whose signals feed the title, the
 * save label and the subject. Saving and removing go through the history, which talks to the back
 * end and answers whether it worked. A change of subject resets the segment and the search term.
 */
import { Component, computed, inject, linkedSignal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { addIcons } from 'ionicons';
import { add, informationCircle, refresh, remove } from 'ionicons/icons';
import { CardViewerService } from '#cards/components';
import type { Card, CardSynergy } from '#cards/core';
import { AuthService } from '#core';
import { type Shortcut, ShortcutsComponent } from '#platform';
import { TemplateDetailComponent } from '#shell/frame';
import { LoginButtonComponent } from '#shell/services';
import {
  DebouncedClickDirective,
  LoadingSpinnerComponent,
  NotificationBlockComponent,
  RequestFailedComponent,
  SearchBarComponent,
} from '#ui';
import { CardPickerListComponent } from './card-picker-list-component';
import {
  getNextSlot,
  getPrevSlot,
  getRatingName,
  MAX_RATING,
  MAX_SLOTS,
  MIN_RATING,
} from './slot-rules';
import { SynergyDraft } from './synergy-draft';
import { SynergyHistory } from './synergy-history';
import { SynergyHistoryComponent } from './synergy-history-component';
import { SynergyRoute } from './synergy-route';
import { SynergySlotsComponent } from './synergy-slots-component';

const SCROLL_MS = 400;

/** Rates how well one card, the subject, works together with up to three others. */
@Component({
  selector: 'app-cards-synergy-add',
  imports: [
    CardPickerListComponent,
    DebouncedClickDirective,
    IonButton,
    IonIcon,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    LoadingSpinnerComponent,
    LoginButtonComponent,
    NotificationBlockComponent,
    RequestFailedComponent,
    SearchBarComponent,
    ShortcutsComponent,
    SynergyHistoryComponent,
    SynergySlotsComponent,
    TemplateDetailComponent,
  ],
  providers: [SynergyDraft, SynergyHistory, SynergyRoute],
  templateUrl: './cards-synergy-add-page.html',
  styleUrl: './cards-synergy-add-page.css',
})
export class CardsSynergyAddPage {
  protected readonly draft = inject(SynergyDraft);
  protected readonly history = inject(SynergyHistory);
  protected readonly route = inject(SynergyRoute);
  protected readonly viewer = inject(CardViewerService);
  protected readonly user = inject(AuthService).user;
  private readonly frame = viewChild.required(TemplateDetailComponent);

  protected readonly minRating = MIN_RATING;
  protected readonly maxRating = MAX_RATING;
  protected readonly maxSlots = MAX_SLOTS;
  protected readonly searchOptions = { digital: false };
  /**
   * Printings of one card share their `oracle_id`, so they count as the same card, just as they do
   * in the slots of the draft.
   */
  protected readonly trackByOracleId = (_index: number, card: Card) => card.oracle_id;

  /** A card that the route names, but that doesn't exist, is no subject whatever is picked. */
  protected readonly subject = computed(() => {
    const { start } = this.route;
    // Without a subject in the route, slot 0 decides, so the subject changes as the user fills or
    // empties that slot.
    if (!this.route.namesSubject()) return this.draft.slots()[0];
    return start.hasValue() ? (start.value().subject ?? undefined) : undefined;
  });
  /**
   * Compared by id, so a new object for the same card resets neither the segment nor the search
   * term below.
   */
  private readonly subjectId = computed(() => this.subject()?.id);
  /**
   * The user can switch it freely, but another subject leads back to the editor.
   */
  protected readonly segment = linkedSignal<unknown, string>({
    source: this.subjectId,
    computation: () => 'add synergy',
  });
  protected readonly filterTerm = linkedSignal({ source: this.subjectId, computation: () => '' });

  /**
   * The neutral title stands until the route's start value is there, so "Unknown card" can't flash
   * up while it is still missing.
   */
  protected readonly title = computed(() => {
    if (!this.route.start.hasValue()) return 'Add Synergy';
    return this.subject()?.name ?? (this.route.namesSubject() ? 'Unknown card' : 'Select a card');
  });
  /**
   * A rating of 4 reads "Save Combo [+4]", -2 reads "Save Anti-synergy [-2]" and 0 reads "Save
   * Neutral [0]". Negative numbers bring their own sign.
   */
  protected readonly saveLabel = computed(() => {
    const rating = this.draft.rating();
    return `Save ${getRatingName(rating)} [${rating > 0 ? '+' : ''}${rating}]`;
  });

  protected readonly shortcuts = [
    shortcut('backspace', 'Remove current slot from synergy', () => this.removeOrStepBack()),
    shortcut('left', 'Decrease rating / score', () => this.stepRating(-1)),
    shortcut('right', 'Increase rating / score', () => this.stepRating(1)),
    shortcut('[', 'Select previous slot', () => this.selectPrevSlot()),
    shortcut(']', 'Select next slot', () => this.selectNextSlot()),
  ];

  constructor() {
    addIcons({ add, informationCircle, refresh, remove });
  }

  /**
   * After a failure the page stays where it is, with the draft unchanged.
   */
  async save(): Promise<void> {
    if (await this.history.save()) this.scrollToTop();
  }

  async removeSynergy(record: CardSynergy): Promise<void> {
    if (await this.history.removeSynergy(record)) this.scrollToTop();
  }

  /**
   * `reset` puts the current subject first and drops repeated cards: with subject A, a record of B
   * and A gives the slots A and B, and slot 2 is next to be filled. The draft counts as unsaved
   * afterwards.
   */
  editSynergy({ cards, score }: CardSynergy): void {
    this.draft.reset(cards, score);
    this.segment.set('add synergy');
  }

  protected showSegment(segment: string | number | undefined): void {
    this.segment.set(String(segment));
    // Opening the history counts as having seen the new ratings.
    if (segment === 'history') this.history.addedCount.set(0);
  }

  /**
   * The draft ignores a rating out of range, so a step up from 5 stays at 5.
   */
  protected stepRating(step: 1 | -1): void {
    this.draft.setRating(this.draft.rating() + step);
  }

  /**
   * With four filled slots, a step on from slot 3 gives 4, which `slotSelected` ignores. Were it
   * capped at 3, the active slot would be selected again, and that takes its card out.
   */
  protected selectNextSlot(): void {
    this.draft.slotSelected(getNextSlot(this.draft.activeSlot(), this.draft.slots()));
  }

  protected selectPrevSlot(): void {
    this.draft.slotSelected(getPrevSlot(this.draft.activeSlot()));
  }

  /**
   * Selecting the active slot again is what removes its card. With A, B and C in the slots and
   * slot 2 active, the first press removes C and slot 2 stays active, the second goes back to slot
   * 1, and the third removes B. A locked subject stays.
   */
  private removeOrStepBack(): void {
    const active = this.draft.activeSlot();
    if (this.draft.slots()[active]) this.draft.slotSelected(active);
    else this.selectPrevSlot();
  }

  private scrollToTop(): void {
    // Not awaited, as nothing depends on the end of the animation.
    void this.frame().scrollToTop({ duration: SCROLL_MS });
  }
}

function shortcut(key: string, description: string, command: () => void): Shortcut {
  return { key, label: 'Synergy Editor', description, preventDefault: true, command };
}
