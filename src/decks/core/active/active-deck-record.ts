/*
 * Breaks the store's state of the active deck into narrow streams, so that a subscriber wakes just
 * for what it reads. The active id feeds deck$, which mends a deck before passing it on, and the
 * details, format, zones and tags follow from that. Working state kept beside the deck, such as
 * its violations and selection, comes through follow, which changes source with the id. The fields
 * build on one another during construction, so a field must stand below those it reads.
 */
import { inject } from '@angular/core';
import {
  BehaviorSubject,
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  switchMap,
} from 'rxjs';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { transaction } from '#platform';
import { Arrays, Dates, derive, equal, Objects, shareDistinct } from '#util';
import { type Deck, type DeckCard, type DeckDetails, type DeckZoneKey, zoneOf } from '../records';
import {
  FORMATS_OTHER,
  getCombinedZones,
  getDeckName,
  getZoneMap,
  getZoneName,
  hasCommander,
  hasCompanion,
  isCommanderFormat,
  isValidatedFormat,
} from '../rules';
import { DecksService } from '../service';
import type { DeckUI } from '../store';
import { groupByCardTag, orderCardTags } from './card-tags';
import { repairsOf } from './repairs-of';
import { getZoneSegments, getZoneVars } from './zone-layout';
import {
  getZoneCoordinates,
  haveSameEntries,
  haveSameZones,
  mapZones,
  zonesOf,
} from './zone-records';

const { EDIT_DECK } = ACCESS_ACTIONS.decks;
/**
 * The comparator of ui$ looks at these alone. A consumer of another field needs a stream of its
 * own, as record$ is, or has to have that field added here.
 */
const FIELDS_OF_UI_STREAM = ['bracket', 'colors', 'editing', 'violations'] as const;

/** The streams of `ActiveDeckService` that follow from the store alone, without any card record. */
export abstract class ActiveDeckRecord {
  protected readonly decks = inject(DecksService);
  protected readonly query = this.decks.query;
  private readonly access = inject(AccessService);

  /** The zone that the editor's work area shows. Pages set it. */
  readonly activeZoneKey$ = new BehaviorSubject<DeckZoneKey>('main');

  readonly id$ = this.query.selectActiveId().pipe(shareDistinct());
  /** Silent while no deck is active. */
  readonly deck$ = this.query.selectActive().pipe(
    map((deck) => deck && this.repaired(deck)),
    filter(Boolean),
    shareDistinct<Deck>(equal),
  );

  readonly source$ = derive(this.deck$, ({ source }) => source);
  readonly updated$ = derive(this.deck$, ({ updated }) => Dates.ensureDate(updated), equal);
  readonly details$ = derive(this.deck$, ({ details }): DeckDetails => details ?? {}, equal);
  readonly name$ = derive(this.deck$, ({ name }) => getDeckName({ name }));
  readonly featuredCard$ = derive(this.deck$, ({ featuredCard }) => featuredCard);
  readonly featuredCardId$ = derive(this.featuredCard$, (card) => card?.id);
  readonly format$ = derive(this.deck$, ({ format }) => format || FORMATS_OTHER.UNKNOWN.value);
  readonly formatValidated$ = derive(this.format$, isValidatedFormat);
  readonly isCommanderFormat$ = derive(this.format$, isCommanderFormat);
  readonly rating$ = derive(this.details$, ({ rating }) => rating ?? 0);
  readonly tier$ = derive(this.details$, ({ tier }) => tier);

  /** Whether the deck has edits that are not committed. */
  readonly dirty$ = this.follow((id) => this.decks.isDirty$(id));
  readonly syncState$ = this.follow((id) => this.query.getSyncState$(id));

  private readonly wholeUI$ = this.follow((id) => this.query.getDeckUI$(id));
  readonly head$ = derive(this.wholeUI$, ({ head }) => head, equal);
  readonly modified$ = derive(this.wholeUI$, ({ modified }) => modified, equal);
  readonly record$ = derive(this.wholeUI$, ({ record }) => record, equal);
  readonly editing$ = derive(this.wholeUI$, ({ editing }) => editing);
  readonly bracket$ = derive(this.wholeUI$, ({ bracket }) => bracket, equal);
  /** Emits for the bracket, colours, editing flag and violations; its other fields may be behind. */
  readonly ui$ = derive(
    this.wholeUI$,
    ({ selectedCards, ...rest }): Partial<Omit<DeckUI, 'selectedCards'>> =>
      Objects.deleteNils(rest),
    (a, b) => FIELDS_OF_UI_STREAM.every((field) => equal(a[field], b[field])),
  );
  readonly selected$ = derive(this.wholeUI$, ({ selectedCards }) => selectedCards ?? [], equal);
  readonly selectedById$ = derive(this.selected$, (cards) => Arrays.toDictionary(cards, 'id'));
  readonly selectedByOracleId$ = derive(this.selected$, (cards) =>
    Arrays.toDictionary(cards, 'oracle_id'),
  );
  /** Against the format, and then against the bracket. */
  readonly violations$ = derive(
    this.ui$,
    ({ violations, bracket }) => [...(violations ?? []), ...(bracket?.violations ?? [])],
    equal,
  );

  /**
   * The answer for the former owner is dropped by switchMap once sourceId changes.
   */
  readonly canEdit$ = derive(this.deck$, ({ sourceId }) => sourceId).pipe(
    switchMap((userId) => this.access.can$(EDIT_DECK, { userId })),
    shareDistinct(),
  );
  readonly canEditDetails$ = derive(
    combineLatest([this.canEdit$, this.access.can$(ACCESS_ACTIONS.cards.GENERAL.EDIT_DETAILS)]),
    (rights) => rights.every(Boolean),
  );
  readonly isInventoryEnabled$ = derive(
    this.deck$,
    (deck) => !!deck.inventoryEnabled && this.query.mayEdit(deck),
  );

  readonly zones$ = derive(this.deck$, zonesOf<DeckCard>, haveSameZones);
  readonly cards$ = derive(this.zones$, (zones) => getCombinedZones(zones));
  /**
   * A coarser gate than zones$: edits that leave the entries the same stop here, before the ids
   * are collected and sorted again.
   */
  private readonly places$ = this.zones$.pipe(
    distinctUntilChanged((a, b) => haveSameEntries(a, b)),
  );
  /**
   * Sorted so that order plays no part in the comparison: entries b, a and entries a, b both give
   * [a, b].
   */
  readonly cardIds$ = derive(
    this.places$,
    (zones) =>
      getCombinedZones(zones)
        .map(({ id }) => id)
        .sort(),
    equal,
  );
  /** Silent while only quantities, details or the order of the entries change. */
  readonly zoneCards$ = derive(this.places$, getZoneCoordinates, equal);
  readonly zoneMaps$ = this.perZone((entries) => Arrays.toDictionary(entries, 'id'));
  readonly zoneMapsRefId$ = this.perZone((entries) => Arrays.toDictionary(entries, 'refId'));
  readonly zoneMapsOracleId$ = this.perZone((entries) => getZoneMap(entries));
  readonly zoneTable$ = this.perZone((entries) => Arrays.toDictionaryTable(entries, 'id'));
  readonly zoneTableOracleId$ = this.perZone((entries) =>
    Arrays.toDictionaryTable(entries, 'oracle_id'),
  );
  readonly activeZone$ = derive(combineLatest([this.zones$, this.activeZoneKey$]), ([zones, key]) =>
    zoneOf(zones, key),
  );
  readonly activeZoneName$ = derive(this.activeZoneKey$, getZoneName);
  readonly hasCommander$ = derive(this.deck$, hasCommander);
  readonly hasCompanion$ = derive(this.zones$, hasCompanion);
  readonly zoneSegments$ = derive(
    combineLatest([this.format$, this.canEdit$]),
    ([format, canEdit]) => getZoneSegments(format, canEdit),
    equal,
  );
  readonly zoneVars$ = derive(this.format$, getZoneVars, equal);

  readonly cardTagsMap$ = derive(this.cards$, (cards) => groupByCardTag(cards));
  readonly cardTags$ = derive(this.cardTagsMap$, (groups) => Object.keys(groups).sort(), equal);
  /**
   * The user's order may name tags that no card carries; those are dropped. Tags burn, cheap and
   * draw with the order draw, gone give draw, burn, cheap.
   */
  readonly cardTagsOrdered$ = derive(
    combineLatest([this.cardTags$, this.details$]),
    ([tags, details]) => orderCardTags(tags, details.tags),
    equal,
  );
  /**
   * A tag is off just when its value is false; one that tagsEnabled doesn't mention stays on. With
   * { burn: false }, the tags burn and cheap leave cheap.
   */
  readonly cardTagsEnabled$ = derive(
    combineLatest([this.cardTagsOrdered$, this.details$]),
    ([tags, { tagsEnabled }]) => tags.filter((tag) => tagsEnabled?.[tag] !== false),
    equal,
  );

  /** Makes a deck the active one. It opens with its main deck, unless it was active already. */
  activate(id: string): void {
    transaction(() => {
      // The id has to be compared before setActive, or it would match every time and the former
      // deck's zone would stay selected.
      if (this.query.getActiveId() !== id) this.activeZoneKey$.next('main');
      this.decks.store.setActive(id);
    });
  }

  /**
   * Lets go of the former deck's stream when the id changes, so its late values don't come
   * through. streamOf must cope with null, which it gets while no deck is active.
   */
  protected follow<T>(streamOf: (id: string | null) => Observable<T>): Observable<T> {
    return this.id$.pipe(switchMap(streamOf), shareDistinct());
  }

  private perZone<T>(read: (entries: DeckCard[]) => T) {
    return derive(this.zones$, (zones) => mapZones(zones, (entries) => read(entries)));
  }

  /**
   * Gives a sound deck back unchanged, a mended one as stored, or undefined, which the filter in
   * deck$ swallows. It writes to the store from inside that stream, so a mended deck must need no
   * further repairs, or it would be written again and again.
   */
  private repaired(deck: Deck): Deck | undefined {
    const repairs = repairsOf(deck);
    if (!repairs) return deck;
    // The store may be ahead of what it announces. Its next value follows, and is repaired then.
    if (deck !== this.query.getEntity(deck.id)) return undefined;
    // The repairs can hold whole zones worked out from this deck, so writing them over a newer
    // state would lose its edits. Had a Hound just been added to main, it would vanish.
    this.decks.updateDeck({ id: deck.id, ...repairs });
    // Read back because the argument still lacks the repairs.
    return this.query.getEntity(deck.id);
  }
}
