/*
 * Turns what the parsers of `#cards/core` find in a card's rules text into sheet entries. The
 * builders only read the card and the table; the game changes when the handler of a chosen entry
 * runs. Loyalty abilities reuse the general ability builder by giving it a copy of the card that
 * carries a single ability's text. Entries that do not apply are dropped before they reach the
 * caller, except for the loyalty reset, which keeps its `when`.
 */
import { inject, Injectable } from '@angular/core';
import {
  cardIsToken,
  cardIsType,
  getAssociatedTokens,
  getDefaultCounters,
  getDredgeAmount,
  getMeldParts,
  getMeldResult,
  getOpenAttractionAbility,
  getPlaneswalkerAbilities,
  getSearchAbility,
  getSearchAbilityFromOutside,
  getViewLibraryAbility,
  hasFetchLandAbility,
  hasKnownFetchTargets,
  hasMorphAbility,
  isMeldCard,
  type PlaneswalkerAbility,
} from '#cards/core';
import { type PopulatedSimulatorCard, SimulatorService, type SimulatorZone } from '#simulator/core';
import { ignoreCancel } from '#ui';
import { Timer } from '#util';
import { type SheetEntry, TableSheets } from '../../actions/table-sheets';
import { XCardActions } from '../../actions/x-card-actions';
import { upFace } from '../card-facts';
import type { CardSheetOptions } from './card-sheet-options';
import { ZoneSearches } from './zone-searches';

const MAX_ABILITY_TEXT = 40;

/**
 * An entry without `when` is dropped too, so each entry passed in has to set it. The class given
 * here replaces one that the entry already has.
 */
const offered = (entries: SheetEntry[]): SheetEntry[] =>
  entries.filter(({ when }) => when).map((entry) => ({ ...entry, cssClass: 'tertiary' }));

/** The sheet entries that come from a card's own rules text. */
@Injectable()
export class AbilityEntries {
  private readonly simulator = inject(SimulatorService);
  private readonly searches = inject(ZoneSearches);
  private readonly sheets = inject(TableSheets);
  private readonly x = inject(XCardActions);

  /**
   * An arrow property, so it keeps its `this` when it is passed on as a bare function.
   */
  readonly getCardAbilityActions = (
    card: PopulatedSimulatorCard,
    { createTokensFn }: CardSheetOptions = {},
  ): SheetEntry[] => {
    // The entries quote what the card can do, which would give away a card that the user may not
    // see.
    if (!this.simulator.isCardVisible(card)) return [];
    const label = this.simulator.isCardInZone(card, 'stack') ? 'Resolve' : 'Ability';
    const face = upFace(card);
    // A fetch land whose targets are unknown would find nothing, so it gets the ordinary search.
    const fetches = hasFetchLandAbility(card, face) && hasKnownFetchTargets(card);
    const search = getSearchAbility(card, face);
    const wish = getSearchAbilityFromOutside(card, face);
    const look = getViewLibraryAbility(card, face);
    const tokens = cardIsToken(card) ? [] : getAssociatedTokens(card);
    // The whole array is built before `offered` filters it. Texts of entries that do not apply are
    // evaluated as well, hence the `?.` on `search`, `wish` and `look`.
    return offered([
      {
        when: fetches,
        text: `${label}: Search Library for a Land card`,
        handler: () => this.searches.activateFetchLand(card),
      },
      {
        when: !fetches && search,
        text: `${label}: Search Library for ${search?.multiple ? 'cards' : 'a card'}`,
        handler: () => this.searches.searchFor(card, 'library', search?.multiple),
      },
      {
        when: wish,
        text: `${label}: Search Sideboard for ${wish?.multiple ? 'cards' : 'a card'}`,
        handler: () => this.searches.searchFor(card, 'sideboard', wish?.multiple),
      },
      {
        when: look,
        text: `${label}: Look at top ${look?.quantity} card${look?.quantity === 1 ? '' : 's'} of Library`,
        handler: () => this.x.setScryAmount(look?.quantity),
      },
      {
        when: createTokensFn && tokens.length,
        text: `${label}: Create ${(tokens.length === 1 && tokens[0]?.name) || 'a token'}`,
        handler: () => createTokensFn?.(tokens),
      },
      {
        when: getOpenAttractionAbility(card, face),
        text: `${label}: Open an Attraction`,
        handler: () => this.openAttraction(),
      },
    ]);
  };

  /** Meld, morph and dredge. */
  keywordActions(card: PopulatedSimulatorCard, zone: SimulatorZone, options: CardSheetOptions) {
    const { simulator } = this;
    // A face-down card can still be visible to the user, so visibility alone does not make it face
    // up.
    const isFaceUp = simulator.isCardVisible(card) && !card.faceDown;
    const meld = isFaceUp ? this.meldOf(card) : undefined;
    const dredge = getDredgeAmount(card);
    return offered([
      {
        when: meld && options.createMeldResultFn,
        text: `Action: Meld -> ${meld?.result.name}`,
        handler: () => meld && options.createMeldResultFn?.(meld.cards, meld.result),
      },
      {
        when: isFaceUp && hasMorphAbility(card),
        text: 'Action: Morph',
        handler: () => simulator.morph(card),
      },
      {
        when: dredge > 0,
        text: `Action: Dredge ${dredge}`,
        handler: () =>
          simulator.asOneStep(() => {
            // For dredge 3, the top three cards of the library go to the graveyard first, and then
            // the card itself goes to the hand. Both moves form one step.
            simulator.moveX('library', 'graveyard', dredge, { source: 'top' });
            // The zone is looked up when the handler runs, since the card may have moved after the
            // sheet was built; `zone` is only the fallback.
            simulator.move(card, 0, simulator.getCardZone(card) ?? zone, 'hand');
          }),
      },
    ]);
  }

  resetLoyalty(card: PopulatedSimulatorCard): SheetEntry {
    const loyalty = getDefaultCounters(card, upFace(card));
    return {
      when: (card.counters ?? 0) !== loyalty,
      text: 'Reset loyalty',
      role: 'destructive',
      handler: () => this.simulator.setCounters(card, loyalty),
    };
  }

  /** One entry for each loyalty ability that the card can pay for. */
  loyaltyActions(card: PopulatedSimulatorCard, options: CardSheetOptions): SheetEntry[] {
    // Abilities given in the options take precedence over the parsed ones. With 3 counters a cost
    // of -3 leaves 0 and is offered, while -4 is not. `canActivateLoyalty` is stricter, as it asks
    // for more than 0 to be left.
    return (options.abilities ?? getPlaneswalkerAbilities(card, upFace(card)))
      .filter(({ cost }) => (card.counters ?? 0) + cost >= 0)
      .map((ability) => this.loyaltyAction(card, ability, options));
  }

  private loyaltyAction(
    card: PopulatedSimulatorCard,
    { cost, text }: PlaneswalkerAbility,
    { createTokensFn }: CardSheetOptions,
  ): SheetEntry {
    // The copy keeps only the face that is up, with this ability as its whole text, so the parsers
    // cannot find the card's other abilities. That face now has index 0, so `flipped` must be
    // false; otherwise `upFace` would point at a second face that the copy lacks. No
    // `createTokensFn` is passed, which keeps the token entry out, because the handler below
    // creates the tokens itself.
    const face = card.card_faces?.[upFace(card).face];
    const card_faces = face ? [{ ...face, oracle_text: text }] : [];
    const actions = this.getCardAbilityActions({ ...card, flipped: false, card_faces });
    const words = text.toLowerCase();
    // Associated tokens belong to the whole card, so they are narrowed to this ability. "Create a
    // 2/2 black Zombie creature token" contains all three words for a token named Zombie, but not
    // for one named Soldier.
    const tokens = getAssociatedTokens(card).filter(({ name }) =>
      ['token', 'create', name.toLowerCase()].every((word) => words.includes(word)),
    );
    // An ability of 41 characters shows its first 40 and "...", and one of 40 is shown whole. A
    // negative cost brings its own sign, so 0 reads "+0" and -3 reads "-3".
    const shown = text.trim();
    const ellipsis = shown.length > MAX_ABILITY_TEXT ? '...' : '';
    return {
      text: `${cost < 0 ? '' : '+'}${cost}: ${shown.slice(0, MAX_ABILITY_TEXT)}${ellipsis}`,
      cssClass: tokens.length || actions.length ? 'tertiary' : 'light',
      handler: async () => {
        // Wrapped before the first wait, so that `forThisDeal` is called when the entry is chosen
        // and not after the token dialogs, by which time the table may have changed.
        const steps = actions.map(({ handler }) => this.sheets.forThisDeal(() => handler?.()));
        // The cost is paid first; the tokens and the remaining steps follow one after another.
        this.simulator.addCounters(card, cost);
        for (const token of tokens) {
          // The first `catch` takes a cancelled dialog and the second reports any other error, so
          // neither keeps the next tokens and steps from running.
          await createTokensFn?.([token])
            .catch(ignoreCancel)
            .catch((error: unknown) => Timer.raise(error));
        }
        for (const step of steps) await step();
      },
    };
  }

  /**
   * Gives the cards to meld and their result, or undefined when melding is not possible now. If
   * two parts are named and one matching card is on the battlefield, 1 >= 2 fails and no entry is
   * offered.
   */
  private meldOf(card: PopulatedSimulatorCard) {
    if (!isMeldCard(card) || card.exists_in?.length || cardIsToken(card)) return undefined;
    const names = getMeldParts(card).map(({ name }) => name);
    const cards = this.simulator.zone('battlefield').filter(({ name }) => names.includes(name));
    const result = getMeldResult(card);
    return result && names.length > 1 && cards.length >= names.length
      ? { cards, result }
      : undefined;
  }

  private openAttraction(): void {
    const attractions = this.simulator
      .zone('other')
      .filter((card) => cardIsType(card, 'Attraction', { prop: 'subtypes', face: 0 }))
      .map(({ simulatorId }) => simulatorId);
    // Without an Attraction in that zone, choosing the entry does nothing.
    if (!attractions.length) return;
    this.simulator.moveX('other', 'battlefield', 1, {
      filter: ({ simulatorId }) => attractions.includes(simulatorId),
    });
  }
}
