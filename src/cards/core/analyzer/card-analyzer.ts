/*
 * Bundles the card functions of three modules, and the color tables of the records, into one
 * injectable object. Each field is a plain reference, so a call through the service runs the same
 * code as a direct import and the service holds no state of its own. Field types are inferred from
 * the functions, so a changed signature carries over to callers without an edit here. A new
 * function becomes available through the service only once it gets a field.
 */
import { Service } from '@angular/core';
import {
  BASIC_COLOR_DEFINITIONS,
  COLOR_CODES,
  COLOR_DEFINITION_LIST,
  COLOR_DEFINITIONS,
} from '../records';
import * as abilities from './card-abilities';
import * as colors from './card-colors';
import * as rules from './card-rules';

/**
 * Answers questions about cards. It only gathers pure functions, which are exported too: code of
 * the first load, workers and the back end import the few that they need.
 */
@Service()
export class CardAnalyzer {
  /**
   * The tables are shared by reference: changing one through the service would change it for every
   * importer.
   */
  readonly BASIC_COLOR_DEFINITIONS = BASIC_COLOR_DEFINITIONS;
  readonly COLOR_CODES = COLOR_CODES;
  readonly COLOR_DEFINITION_LIST = COLOR_DEFINITION_LIST;
  readonly COLOR_DEFINITIONS = COLOR_DEFINITIONS;

  /**
   * Replacing one of these fields, as a test might, affects callers of this instance only. Code
   * that imports the function directly, as the card viewer does with `getName`, keeps the real
   * one.
   */
  readonly getName = rules.getName;
  readonly getNameFormatted = rules.getNameFormatted;
  readonly getNamePrimary = rules.getNamePrimary;
  readonly getNameDisambiguation = rules.getNameDisambiguation;

  readonly getFaces = rules.getFaces;
  readonly getFacePropertyArray = rules.getFacePropertyArray;
  readonly mergeFaceProperty = rules.mergeFaceProperty;
  readonly cardIsType = rules.cardIsType;
  readonly cardIsTypeProperty = rules.cardIsTypeProperty;
  readonly cardIsTypes = rules.cardIsTypes;
  readonly cardIsSubTypes = rules.cardIsSubTypes;
  readonly cardIsSuperTypes = rules.cardIsSuperTypes;
  readonly getCardsOfType = rules.getCardsOfType;
  readonly cardHasPropertyValue = rules.cardHasPropertyValue;

  readonly hasFinish = rules.hasFinish;
  readonly getSupportedFinish = rules.getSupportedFinish;
  readonly hasImages = rules.hasImages;
  readonly isReleased = rules.isReleased;
  readonly isAvailable = rules.isAvailable;
  readonly getPartial = rules.getPartial;
  readonly isAlpha = rules.isAlpha;
  readonly isBasicLand = rules.isBasicLand;
  readonly isCompanion = rules.isCompanion;
  readonly isDoubleSided = rules.isDoubleSided;
  readonly isRotatable = rules.isRotatable;
  readonly isFlippable = rules.isFlippable;
  readonly isMultiFaced = rules.isMultiFaced;
  readonly isMeldCard = rules.isMeldCard;
  readonly cardIsBackside = rules.cardIsBackside;
  readonly cardIsToken = rules.cardIsToken;
  readonly getAssociatedTokens = rules.getAssociatedTokens;
  readonly hasAssociatedTokens = rules.hasAssociatedTokens;
  readonly getMeldParts = rules.getMeldParts;
  readonly getMeldResult = rules.getMeldResult;
  readonly hasMeldResult = rules.hasMeldResult;
  readonly sortColors = rules.sortColors;
  readonly verifyTag = rules.verifyTag;
  readonly sanitizeTag = rules.sanitizeTag;

  readonly getAverageCMC = rules.getAverageCMC;
  readonly getPropAverageMV = rules.getPropAverageMV;
  readonly getPropDistribution = rules.getPropDistribution;
  readonly getTypeAverageMV = rules.getTypeAverageMV;
  readonly getTypeDistribution = rules.getTypeDistribution;
  readonly getUniqueCardValues = rules.getUniqueCardValues;

  /**
   * From here to `getDefaultColorsProducedOpts` the functions come from the color module,
   * including those about mana and fetching lands, which is why they stand apart from the other
   * abilities below.
   */
  readonly getColorIdentity = colors.getColorIdentity;
  readonly getAllColorIdentities = colors.getAllColorIdentities;
  readonly getCostIdentity = colors.getCostIdentity;
  readonly getAllCostIdentities = colors.getAllCostIdentities;
  readonly getColorsToActivateAbilities = colors.getColorsToActivateAbilities;
  readonly getColorsToAlternateCast = colors.getColorsToAlternateCast;
  readonly getCastingColorIdentity = colors.getCastingColorIdentity;
  readonly toColorIdentity = colors.toColorIdentity;
  readonly toColor = colors.toColor;
  readonly cardCostIsColors = colors.cardCostIsColors;
  readonly cardCostIsAnyColors = colors.cardCostIsAnyColors;
  readonly isSingleColor = colors.isSingleColor;
  readonly getDuplicateSymbols = colors.getDuplicateSymbols;

  readonly hasManaAbility = colors.hasManaAbility;
  readonly hasManaTriggeredAbility = colors.hasManaTriggeredAbility;
  readonly getColorsAddedByAbility = colors.getColorsAddedByAbility;
  readonly calculateNonBasicLandColorsAdded = colors.calculateNonBasicLandColorsAdded;
  readonly calculateFetchlandColorsProduced = colors.calculateFetchlandColorsProduced;
  readonly calculateFetchableLands = colors.calculateFetchableLands;
  readonly isFetchableBy = colors.isFetchableBy;
  readonly getColorsProduced = colors.getColorsProduced;
  readonly getAllColorsProduced = colors.getAllColorsProduced;
  readonly isManaSource = colors.isManaSource;
  readonly getDefaultColorsProducedOpts = colors.getDefaultColorsProducedOpts;

  /**
   * True for mana abilities too. `hasNonManaActivatedAbility` is the one that leaves them out.
   */
  readonly hasActivatedAbility = abilities.hasActivatedAbility;
  readonly hasEntersTappedAbility = abilities.hasEntersTappedAbility;
  readonly hasMorphAbility = abilities.hasMorphAbility;
  /**
   * Asks for a search of the library behind a colon, whatever is found. `hasFetchLandAbility` is
   * stricter: it also wants a sacrifice in the cost and a land type that is put onto the
   * battlefield.
   */
  readonly hasFetchAbility = abilities.hasFetchAbility;
  readonly hasFetchLandAbility = abilities.hasFetchLandAbility;
  readonly hasSuspendAbility = abilities.hasSuspendAbility;
  readonly hasEquipAbility = abilities.hasEquipAbility;
  readonly hasSearchAbility = abilities.hasSearchAbility;
  readonly hasSearchAbilityFromOutside = abilities.hasSearchAbilityFromOutside;
  readonly hasOpenAttractionAbility = abilities.hasOpenAttractionAbility;
  /**
   * Both amounts are -1 when the ability is missing, so compare them with 0 rather than test them
   * for truth: -1 is truthy.
   */
  readonly getDredgeAmount = abilities.getDredgeAmount;
  readonly getSuspendAmount = abilities.getSuspendAmount;
  /**
   * The five readers from here on return null when no line fits, and otherwise describe the first
   * line that does.
   */
  readonly getSearchAbility = abilities.getSearchAbility;
  readonly getSearchAbilityFromOutside = abilities.getSearchAbilityFromOutside;
  readonly getOpenAttractionAbility = abilities.getOpenAttractionAbility;
  readonly getEquipAbility = abilities.getEquipAbility;
  readonly getViewLibraryAbility = abilities.getViewLibraryAbility;
  readonly hasDredgeAbility = abilities.hasDredgeAbility;
  /**
   * Not the same as a non-null `getViewLibraryAbility`: "top X cards" yields an ability with
   * quantity 0, for which this is false.
   */
  readonly hasViewLibraryAbility = abilities.hasViewLibraryAbility;
  readonly hasNonManaActivatedAbility = abilities.hasNonManaActivatedAbility;
  /**
   * Wider than `hasNonManaActivatedAbility`: a line such as "Flying" counts here, but not there,
   * as it has no colon.
   */
  readonly hasNonManaAbility = abilities.hasNonManaAbility;
  /**
   * Abilities with a cost of X are left out, so an empty list doesn't prove that the card has no
   * loyalty abilities.
   */
  readonly getPlaneswalkerAbilities = abilities.getPlaneswalkerAbilities;
  /**
   * Gives 0 when no counters apply. Loyalty and defense come first, then 1 for an Army, and the
   * rules text is read last.
   */
  readonly getDefaultCounters = abilities.getDefaultCounters;
}
