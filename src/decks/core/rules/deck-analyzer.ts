/*
 * Makes the plain deck functions and format tables reachable through one injectable object.
 * Instance members hold direct references to the functions, with no wrapper between, so a call on
 * an instance runs the same code as a direct import. Static members serve code that has the class
 * but no instance, and some tables are offered on both sides. The class keeps no deck and no other
 * changing state, so calls need no particular order.
 */
import { Service } from '@angular/core';
import { ALL_ZONES, BRACKET_OPTIONS, BRACKETS, BRACKETS_LIST } from '../records';
import * as searches from './candidate-searches';
import * as rules from './pure';

/**
 * The rule book of decks. It only gathers pure functions, which are exported too. Those whose name
 * alone would not say that they are about decks have a longer one there (`getDeckName`).
 */
@Service()
export class DeckAnalyzer {
  /**
   * Static fields are read once, while this module loads. The rule modules have to be evaluated
   * first, so an import from them back to this class could make it read a constant that isn't
   * initialized yet.
   */
  static readonly FORMATS = rules.FORMATS;
  static readonly FORMATS_LIST = rules.FORMATS_LIST;
  static readonly FORMATS_CONSTRUCTED_COMMON = rules.FORMATS_CONSTRUCTED_COMMON;
  static readonly FORMATS_CONSTRUCTED_BUDGET_COMMANDER = rules.FORMATS_CONSTRUCTED_BUDGET_COMMANDER;
  static readonly FORMATS_CONSTRUCTED_COMMANDER = rules.FORMATS_CONSTRUCTED_COMMANDER;
  static readonly FORMATS_CONSTRUCTED_SINGLETON = rules.FORMATS_CONSTRUCTED_SINGLETON;
  static readonly FORMATS_CONSTRUCTED_BUDGET = rules.FORMATS_CONSTRUCTED_BUDGET;
  static readonly FORMATS_LIMITED = rules.FORMATS_LIMITED;
  static readonly FORMATS_OTHER = rules.FORMATS_OTHER;
  static readonly FORMATS_OTHER_COMMANDER = rules.FORMATS_OTHER_COMMANDER;
  /**
   * The `FORMAT_TYPES_` lists hold lower-case value strings for comparing with a deck's `format`,
   * whereas the `FORMATS_` tables hold `DeckFormat` objects.
   */
  static readonly FORMAT_TYPES_COMMANDER = rules.FORMAT_TYPES_COMMANDER;
  static readonly FORMAT_TYPES_SINGLETON = rules.FORMAT_TYPES_SINGLETON;
  static readonly FORMAT_TYPES_CONSTRUCTED = rules.FORMAT_TYPES_CONSTRUCTED;
  static readonly FORMAT_TYPES_LIMITED = rules.FORMAT_TYPES_LIMITED;
  static readonly FORMAT_TYPES_OTHER = rules.FORMAT_TYPES_OTHER;
  static readonly ARENA_FORMATS = rules.ARENA_FORMATS;
  static readonly BRACKETS = BRACKETS;
  static readonly BRACKETS_LIST = BRACKETS_LIST;

  readonly ALL_ZONES = ALL_ZONES;
  readonly BRACKET_OPTIONS = BRACKET_OPTIONS;
  /**
   * The same object as the static `FORMATS`, under another name.
   */
  readonly FORMAT_MAP = rules.FORMATS;
  readonly FORMATS_LIST = rules.FORMATS_LIST;
  readonly FORMAT_TYPES_CONSTRUCTED = rules.FORMAT_TYPES_CONSTRUCTED;
  readonly FORMAT_DEFAULT = rules.FORMAT_DEFAULT;

  /**
   * The functions are assigned unbound. Called through an instance they get the analyzer as
   * `this`, called directly they get none, so a function listed here must not depend on `this`.
   */
  readonly isFormat = rules.isFormat;
  readonly isCommanderDeck = rules.isCommanderDeck;
  readonly isSingletonDeck = rules.isSingletonDeck;
  readonly isConstructedDeck = rules.isConstructedDeck;
  readonly isLimitedDeck = rules.isLimitedDeck;
  readonly isArenaDeck = rules.isArenaDeck;
  /**
   * Wider than `isSingletonDeck`, as it also accepts Jumpstart decks.
   */
  readonly isMainOnlyDeck = rules.isMainOnlyDeck;
  readonly isCommanderFormat = rules.isCommanderFormat;
  readonly isSingletonFormat = rules.isSingletonFormat;
  readonly isConstructedFormat = rules.isConstructedFormat;
  readonly isLimitedFormat = rules.isLimitedFormat;
  readonly isArenaFormat = rules.isArenaFormat;
  readonly isOtherFormat = rules.isOtherFormat;
  /**
   * Rejects an empty format and those of the "other" group only. A name that is in no table still
   * passes, so this doesn't prove that the format is known.
   */
  readonly isValidatedFormat = rules.isValidatedFormat;

  readonly getZoneName = rules.getZoneName;
  readonly getZoneMinimum = rules.getZoneMinimum;
  readonly getZoneMaximum = rules.getZoneMaximum;
  readonly getMaxQuantity = rules.getMaxQuantity;
  readonly canMoveCardZone = rules.canMoveCardZone;

  readonly countZone = rules.countZone;
  readonly countCards = rules.countCards;
  readonly countEntries = rules.countEntries;
  readonly hasCards = rules.hasCards;
  readonly getZoneCount = rules.getZoneCount;
  readonly getZoneCountDeck = rules.getZoneCountDeck;
  readonly getZoneCounts$ = rules.getZoneCounts$;
  readonly getZoneCountType = rules.getZoneCountType;
  readonly getZoneQuantity = rules.getZoneQuantity;
  readonly getTotalQuantity = rules.getTotalQuantity;
  readonly getZoneCountLabel = rules.getZoneCountLabel;
  readonly getAverageCMC = rules.getDeckAverageCMC;

  readonly hasCard = rules.hasCard;
  readonly isCardInZone = rules.isCardInZone;
  /**
   * The same function as `hasCard`, under a second name.
   */
  readonly isCardInDeck = rules.hasCard;
  readonly getZoneCard = rules.getZoneCard;
  readonly getZoneKey = rules.getZoneKey;
  readonly getZoneMap = rules.getZoneMap;

  readonly getCombinedZones = rules.getCombinedZones;
  readonly getCombinedZones$ = rules.getCombinedZones$;
  readonly getCombinedZonesOpts = rules.getCombinedZonesOpts;
  readonly getZoneFiltered = rules.getZoneFiltered;
  readonly getCombinedZonesOfProp = rules.getCombinedZonesOfProp;
  readonly getCombinedZonesOfType = rules.getCombinedZonesOfType;
  /**
   * Passes the zone to the predicate along with the entry and returns the deck itself if the deck
   * or the predicate is missing. The deck's icon is never tested, unlike in `filter`.
   */
  readonly filterZones = rules.filterZones;
  readonly getNonToken = rules.getNonToken;
  readonly getToken = rules.getToken;
  /**
   * Takes a list of entries and gives an empty list for nil, while `getNonToken` takes and returns
   * a whole deck.
   */
  readonly getNonTokenCards = rules.getNonTokenCards;
  readonly filter = rules.filterDeck;
  /**
   * The callback also runs for the deck's icon if that has an id. Entries mapped to undefined stay
   * in their list, because the results aren't filtered.
   */
  readonly map = rules.mapDeck;
  readonly getPartial = rules.getPartialDeck;
  /**
   * Adds up quantities on copies, so the given deck keeps its own. Entries of 2 and 3 that match
   * become one of 5, which keeps the other fields of the first.
   */
  readonly getMerged = rules.getMerged;
  readonly isEmpty = rules.isDeckEmpty;
  readonly isPopulated = rules.isPopulated;

  readonly getName = rules.getDeckName;
  readonly getNameURL = rules.getDeckNameURL;
  readonly getURL = rules.getDeckURL;
  readonly ensureUniqueName = rules.ensureUniqueDeckName;
  readonly getChangeCount = rules.getChangeCount;
  readonly getChangeSummary = rules.getChangeSummary;
  readonly getChangeTitle = rules.getChangeTitle;

  readonly isCurrentCompanion = rules.isCurrentCompanion;
  readonly isCurrentCommander = rules.isCurrentCommander;
  readonly hasCompanion = rules.hasCompanion;
  readonly canAddCompanion = rules.canAddCompanion;
  readonly getCommandMinimum = rules.getCommandMinimum;
  readonly getCommandMaximum = rules.getCommandMaximum;
  readonly canAddCommander = rules.canAddCommander;
  readonly hasCommander = rules.hasCommander;
  readonly getCommanderPlurality = rules.getCommanderPlurality;
  readonly getCompanionPlurality = rules.getCompanionPlurality;
  readonly getCommanderTitle = rules.getCommanderTitle;
  readonly getCommanderCardTitle = rules.getCommanderCardTitle;
  readonly getColors = rules.getDeckColors;

  readonly getCommanderSearchOpts = searches.getCommanderSearchOpts;
  readonly getCompanionSearchOpts = searches.getCompanionSearchOpts;
  readonly getCardLegalityFilters = rules.getCardLegalityFilters;
  readonly getCommanderResultFilter = rules.getCommanderResultFilter;
  readonly getCompanionResultFilter = rules.getCompanionResultFilter;

  readonly getViolations = rules.getViolations;
  readonly hasViolations = rules.hasViolations;
  /**
   * "exact" gives back the point passed in, which may be undefined. "average" gives "market",
   * except that "eur" and "tix" stay: with "tix", "average" yields "tix" but "budget" yields
   * "budget".
   */
  readonly getPriceStatsPointForRange = rules.getPriceStatsPointForRange;
  /**
   * Gives null for "exact" and any other range unchanged.
   */
  readonly getPriceRange = rules.getPriceRange;
}
