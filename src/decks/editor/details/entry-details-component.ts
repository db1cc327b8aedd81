/*
 * Derives the form's values from the card input and sends each edit to the controller, without
 * keeping a copy of the entry. A write passes the card together with a partial change that names
 * just the edited fields. Tags come from two sources: those of the entry are shown as its own, and
 * the remaining tags of the deck become suggestions. Cleared tags and a cleared mana value are
 * written as null.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown } from 'ionicons/icons';
import { CardFacesPipe, RESERVED_TAG, sanitizeTag, verifyTag } from '#cards/core';
import {
  EntryChoiceComponent,
  EntryFieldsComponent,
  StoredValueDirective,
} from '#collection/components';
import { COLLECTED_TYPES } from '#collection/core';
import { ActiveDeckService, type DeckCardDetailsChange, formatTagNames } from '#decks/core';
import { ScopedTimer, SelectOnFocusDirective, TagsInputComponent } from '#ui';
import { Arrays, equal, Numbers } from '#util';
import { AsyncPipe } from '@angular/common';
import { DecklistViewController } from '../controller/decklist-view-controller';
import type { ZoneCard } from '../controller/zone-card';
import { DeckView } from '../page/deck-view';

const MAX_MANA_VALUE = 99;
/** The card detail page is drawn before the long part of the form. */
const REST_DELAY_MS = 200;

/** The form for one entry's details, which writes each change at once. Build it anew for each entry. */
@Component({
  selector: 'qv-deck-entry-details',
  imports: [
    AsyncPipe,
    EntryChoiceComponent,
    EntryFieldsComponent,
    IonIcon,
    SelectOnFocusDirective,
    StoredValueDirective,
    TagsInputComponent,
  ],
  templateUrl: './entry-details-component.html',
  styleUrl: './entry-details-component.css',
  host: { class: 'q-entry-rows' },
})
export class EntryDetailsComponent {
  readonly card = input.required<ZoneCard>();

  private readonly controller = inject(DecklistViewController);
  private readonly deckTags = toSignal(inject(ActiveDeckService).cardTags$, { initialValue: [] });

  protected readonly view = inject(DeckView);
  protected readonly sanitizeTag = sanitizeTag;
  protected readonly verifyTag = verifyTag;
  protected readonly inventoryTypes = COLLECTED_TYPES;
  protected readonly hasRest = signal(false);
  protected readonly showsSuggestions = signal(true);

  protected readonly details = computed(() => this.card().details ?? {});
  /**
   * Duplicates are removed after sanitizing, because two stored tags may become the same text only
   * then. The equality check keeps the old array when another detail changes, so the suggestions
   * are not computed again.
   */
  protected readonly tags = computed(
    () => [...new Set(formatTagNames(this.details().tags).map(sanitizeTag))],
    { equal },
  );
  protected readonly suggestions = computed(() =>
    this.deckTags().filter((tag) => tag !== RESERVED_TAG && !this.tags().includes(tag)),
  );
  /** The indexes of the card's faces, as the texts that a choice takes. */
  protected readonly faces = computed(
    () => this.card().card_faces?.map((_, index) => `${index}`) ?? [],
  );
  /**
   * The text "1" becomes the number 1 and gives the name of the second face. A card without faces,
   * or an index past the last one, gives an empty text.
   */
  protected readonly faceName = (index: string) =>
    this.card().card_faces?.[Number(index)]?.name ?? '';
  /**
   * The pipe is used as a plain class. The lists for the faces are flattened into one, so a type
   * that two faces share appears once.
   */
  protected readonly types = computed(() =>
    Arrays.uniqueValues(new CardFacesPipe().transform(this.card(), { property: 'types' }).flat()),
  );

  constructor() {
    addIcons({ chevronDown });
    new ScopedTimer().start(REST_DELAY_MS, () => this.hasRest.set(true));
  }

  protected write(details: DeckCardDetailsChange): void {
    this.controller.updateDeckCardDetails(this.card(), details);
  }

  protected writeTags(tags: string[]): void {
    this.write({ tags: tags.length ? tags : null });
  }

  protected writeManaValue(text: string): void {
    // The number is held between 0 and 99, so "120" is written as 99 and "-3" as 0. Blank text is
    // tested separately, which keeps a cleared field apart from an entered 0.
    const value = Math.min(Math.max(Numbers.ensureInteger(text), 0), MAX_MANA_VALUE);
    this.write({ cmc: text.trim() ? value : null });
  }
}
