/*
 * Builds a complete set of preferences for an account or device that has none of its own.
 * Functions make each part, so every call gives new objects and arrays, and changing one set
 * leaves the others alone. The values are fixed, except for the start date of the event filter,
 * which follows the clock.
 */
import {
  type CardPreferences,
  type GeoPoint,
  NOTIFICATION_TYPES,
  NOTIFICATION_TYPES_MOBILE,
  type NotificationSettings,
  type PreferenceFilters,
  type Preferences,
} from './preferences';

/** The stamp of preferences that nobody has changed: every other copy is newer. */
export const NEVER_UPDATED = '1970-01-01T00:00:00.000Z';

export function defaultPreferences(): Preferences {
  return {
    version: 32,
    updated: NEVER_UPDATED,
    decklistVisualMode: true,
    eventDetailsShowMap: true,
    offlineData: { cardDB: true, wifiOnly: false },
    filters: defaultFilters(),
    location: {
      enabled: true,
      accepted: false,
      displayUnit: 'mi',
      lastKnown: emptyPoint(),
      selfReported: emptyPoint(),
    },
    notifications: { pushEnabled: true, pushAccepted: false, settings: defaultChannels() },
    social: { discord: null },
    terms: { pairingsAgreed: false, ratedApp: null },
  };
}

/**
 * Zero latitude and longitude are also a real place, so the coordinates alone do not show that a
 * point is unset; the stamp does.
 */
function emptyPoint(): GeoPoint {
  return { latitude: 0, longitude: 0, timestamp: NEVER_UPDATED, address: null };
}

/**
 * Spreading copies only the top level, so each filter calls this anew to get a `priceRange` of its
 * own.
 */
function anyPrice() {
  return { priceRange: { lower: 0, upper: 100, enabled: false }, priceRangeEnabled: false };
}

/**
 * The events start at today's local midnight plus one millisecond, written in UTC: two hours ahead
 * of UTC, that is 22:00:00.001Z of the day before. It is worked out once per call and does not
 * move on when the day changes.
 */
function defaultFilters(): PreferenceFilters {
  return {
    cards: defaultCardFilters(),
    collections: {
      hideFoilsInSearchResults: false,
      pricePoint: 'mid',
      ...anyPrice(),
      sortBy: 'alphabeticalName',
      tags: [],
    },
    content: { articlesUseSystemBrowser: false, resultEventSizes: [], resultEventFormats: [] },
    decks: { displayFeaturedDeck: true, missingCards: true, showManaCosts: true, tags: [] },
    events: {
      distance: 25,
      distanceEnabled: true,
      startDate: new Date(new Date().setHours(0, 0, 0, 1)).toISOString(),
      endDate: null,
      eventTypes: [],
      formats: [],
      prizeTypes: [],
      limit: 50,
      openOnly: false,
      ...anyPrice(),
      searchLocation: emptyPoint(),
    },
    prices: {
      pricePoint: 'mid',
      moverPeriod: 'daily',
      moverType: 'difference',
      moverFormat: 'standard',
    },
    general: {
      animateSliders: false,
      defaultCurrencyCode: null,
      defaultLandingPage: 'ArticlesPage',
      preventSleepDisabled: false,
    },
  };
}

/**
 * `promo`, `reprint` and `reserved` begin as null, not false, a third state that a plain
 * truthiness test would hide.
 */
function defaultCardFilters(): CardPreferences {
  return {
    exactMatch: false,
    searchInCollection: false,
    preferOriginal: false,
    showFullCard: true,
    colors: [],
    colorsMana: [],
    colorsIdentity: [],
    legalities: [],
    setcodes: [],
    rarities: [],
    subtypes: [],
    supertypes: [],
    text: [],
    types: [],
    artists: [],
    layouts: [],
    cmc: { lower: 0, upper: 16 },
    power: { lower: 0, upper: 16 },
    toughness: { lower: 0, upper: 16 },
    loyalty: { lower: 0, upper: 11 },
    promo: null,
    reprint: null,
    reserved: null,
  };
}

function defaultChannels(): NotificationSettings {
  // Copies the list for each channel, so removing a type from one changes neither the other
  // channels nor the shared constant. Pairings alone start with the mobile types.
  const all = () => [...NOTIFICATION_TYPES];
  return {
    tournamentPairings: [...NOTIFICATION_TYPES_MOBILE],
    tournamentDay: all(),
    eventsFound: all(),
    eventReminders: all(),
    quivaneUpdates: all(),
    collectionPriceAlerts: all(),
    collectionWeeklyUpdate: all(),
    storeCustomerAlerts: all(),
    storeGeneralAlerts: all(),
    storeEngagement: all(),
    commentAlerts: all(),
    socialAlerts: all(),
  };
}
