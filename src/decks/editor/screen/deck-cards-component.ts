/*
 * Derives from the page's `DeckView` and the shell frame what to show around a deck's cards, and
 * sends clicks on a commander to the right place. The state is held in signals, so a new deck,
 * zone, search term or frame size recomputes what depends on it. The handlers choose between menu,
 * details, version picker and unlocking by whether the deck is being edited or may be. Changes go
 * through `DeckCommands` and the list controller, and tag filters through the search that the
 * parent passes in.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, cloudUpload, lockClosed } from 'ionicons/icons';
import { map, of, switchMap, timer } from 'rxjs';
import { UnloadedCardsComponent } from '#decks/components';
import {
  ActiveDeckService,
  ALL_ZONES,
  type DeckCardGroup,
  FORMATS,
  hasCompanion,
  isCommanderDeck,
  ZonenamePipe,
  zoneOf,
} from '#decks/core';
import { countUnloaded, DeckCommandBracketPickerComponent } from '#decks/sharing';
import type { MasterDetailComponent } from '#shell/frame';
import { DebouncedClickDirective, NotificationBlockComponent } from '#ui';
import { columnCount } from '../controller/column-count';
import { DecklistViewController } from '../controller/decklist-view-controller';
import type { ZoneCard } from '../controller/zone-card';
import { DeckCommands } from '../page/deck-commands';
import { DeckValidation } from '../page/deck-validation';
import { DeckView } from '../page/deck-view';
import { OpenDeck } from '../page/open-deck';
import type { DeckSearch } from '../search/deck-search';
import { DeckCommandZoneComponent } from '../zones/deck-command-zone-component';
import { DeckWorkareaComponent } from '../zones/deck-workarea-component';

/** The record of a card that was just added takes a moment to arrive. */
const UNLOADED_DELAY_MS = 1000;

/**
 * Typed as plain strings so that `includes` accepts whatever format the deck has.
 */
const BRACKETED_FORMATS: readonly string[] = [
  FORMATS.COMMANDER.value,
  FORMATS.OTHER_COMMANDER.value,
];

/** A loaded deck's own cards: the command zone, the groups, and the notices below them. */
@Component({
  selector: 'qv-deck-cards',
  imports: [
    DebouncedClickDirective,
    DeckCommandBracketPickerComponent,
    DeckCommandZoneComponent,
    DeckWorkareaComponent,
    IonButton,
    IonIcon,
    NotificationBlockComponent,
    UnloadedCardsComponent,
    ZonenamePipe,
  ],
  templateUrl: './deck-cards-component.html',
  styleUrl: './notices.css',
})
export class DeckCardsComponent {
  /**
   * Required inputs can't be read while the class is being built, so the fields below read them
   * inside functions that run later.
   */
  readonly groups = input.required<readonly DeckCardGroup[]>();
  readonly search = input.required<DeckSearch>();
  readonly frame = input.required<MasterDetailComponent>();

  private readonly controller = inject(DecklistViewController);
  private readonly open = inject(OpenDeck);

  protected readonly active = inject(ActiveDeckService);
  protected readonly commands = inject(DeckCommands);
  protected readonly validation = inject(DeckValidation);
  protected readonly view = inject(DeckView);

  protected readonly numCols = columnCount(() => this.frame().isPanelVisible());
  protected readonly hasBracket = computed(() => BRACKETED_FORMATS.includes(this.view.format()));
  protected readonly isZoneEmpty = computed(
    () => !zoneOf(this.view.deck(), this.view.zone()).length,
  );
  /**
   * On a phone the command zone gives way to the results while there is a search term. A commander
   * deck in main thus shows it with an empty search, hides it once "bolt" is typed, and keeps it
   * on a larger screen. The ideas go without it in either case.
   */
  protected readonly showsCommandZone = computed(() => {
    const deck = this.view.deck();
    const makesRoom = this.frame().isMobile() && !!this.search().term();
    return (
      (isCommanderDeck(deck) || hasCompanion(deck)) && this.view.zone() !== 'maybe' && !makesRoom
    );
  });

  /** Not of the placeholder for a missing deck, whose cards matter to nobody. */
  private readonly checked = computed(() =>
    this.open.deckNotFound() ? undefined : this.view.populatedDeck(),
  );
  /**
   * A count of 0 passes at once, and another waits a second. `switchMap` drops the pending timer
   * when the count changes: if it goes from 2 to 0 after 400 ms, the 2 is never shown, and if it
   * goes from 3 to 2 after 600 ms, the 2 appears at 1600 ms. The signal is undefined until the
   * first value.
   */
  protected readonly unloaded = toSignal(
    toObservable(computed(() => countUnloaded(this.checked() ?? {}, ALL_ZONES))).pipe(
      switchMap((count) => (count ? timer(UNLOADED_DELAY_MS).pipe(map(() => count)) : of(0))),
    ),
  );

  constructor() {
    addIcons({ add, cloudUpload, lockClosed });
  }

  protected openCommander(card: ZoneCard): void {
    this.controller.openCardDetails(card, 'command', this.view.populatedDeck()?.command);
  }

  protected handleCommanderClicked(card: ZoneCard): void {
    if (this.view.editing()) this.commands.showCommanderMenu(card);
    else this.openCommander(card);
  }

  /**
   * Unlike a click, a press on a locked deck asks to unlock it instead of opening the card.
   */
  protected handleCommanderPressed(card: ZoneCard): void {
    if (this.view.editing()) this.commands.showCommanderMenu(card);
    else this.commands.unlock();
  }

  /**
   * Goes by the right to edit and not by the editing state, so the version picker opens on a
   * locked deck too.
   */
  protected handleImagePressed(card: ZoneCard): void {
    if (this.view.mayEdit()) this.controller.showCardVersionSelect(card, 'command');
    else this.openCommander(card);
  }

  /**
   * A tag "Ramp" in the group "Cost" becomes `tag:"Ramp" tg:"Cost"`. A group that isn't a string
   * is left out, and the term then holds the tag alone.
   */
  protected filterByTag({ name, group }: { name: string; group?: unknown }): void {
    const inGroup = typeof group === 'string' ? ` tg:"${group}"` : '';
    this.search().updateFilterTerm(`tag:"${name}"${inGroup}`);
    this.search().enableFilters(false);
  }
}
