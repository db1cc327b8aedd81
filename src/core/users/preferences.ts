export interface NumberRange {
  lower: number;
  upper: number;
}

export interface GeoPoint {
  latitude: number;
  longitude: number;
  timestamp: string;
  address: string | null;
}

export interface LocationPreferences {
  /** The location may be used. */
  enabled: boolean;
  /** The user has answered the consent question with yes. */
  accepted: boolean;
  displayUnit: string;
  /** The device's last position. */
  lastKnown: GeoPoint;
  /** A position the user entered. */
  selfReported: GeoPoint;
}

export interface DiscordDetails {
  user_id: string;
  user_nickname?: string;
  user_avatar?: string;
}

export interface PreferredCurrency {
  code: string;
  name?: string;
  display?: string;
}

export const NOTIFICATION_TYPES = ['Mobile', 'Email'] as const;
export const NOTIFICATION_TYPES_MOBILE = ['Mobile'] as const;
export type NotificationChannel = (typeof NOTIFICATION_TYPES)[number];

/** The channels on which each kind of notification is wanted. */
export interface NotificationSettings {
  tournamentPairings: NotificationChannel[];
  tournamentDay: NotificationChannel[];
  eventsFound: NotificationChannel[];
  eventReminders: NotificationChannel[];
  quivaneUpdates: NotificationChannel[];
  collectionPriceAlerts: NotificationChannel[];
  collectionWeeklyUpdate: NotificationChannel[];
  storeCustomerAlerts: NotificationChannel[];
  storeGeneralAlerts: NotificationChannel[];
  storeEngagement: NotificationChannel[];
  commentAlerts: NotificationChannel[];
  socialAlerts: NotificationChannel[];
}

export interface CardPreferences {
  exactMatch: boolean;
  searchInCollection: boolean;
  preferOriginal: boolean;
  showFullCard: boolean;
  colors: string[];
  colorsMana: string[];
  colorsIdentity: string[];
  legalities: string[];
  setcodes: string[];
  rarities: string[];
  subtypes: string[];
  supertypes: string[];
  text: string[];
  types: string[];
  artists: string[];
  layouts: string[];
  cmc: NumberRange;
  power: NumberRange;
  toughness: NumberRange;
  loyalty: NumberRange;
  /** Whether to show promos. Null, here and in the next two fields, means either. */
  promo: boolean | null;
  reprint: boolean | null;
  reserved: boolean | null;
}

interface PriceRangeFilter {
  priceRange: NumberRange & { enabled: boolean };
  priceRangeEnabled: boolean;
}

export interface PreferenceFilters {
  cards: CardPreferences;
  collections: PriceRangeFilter & {
    hideFoilsInSearchResults: boolean;
    pricePoint: string;
    sortBy: string;
    tags: string[];
  };
  binders?: { tags?: string[] };
  content: {
    articlesUseSystemBrowser: boolean;
    resultEventSizes: string[];
    resultEventFormats: string[];
  };
  decks: {
    displayFeaturedDeck: boolean;
    missingCards: boolean;
    showManaCosts: boolean;
    /** The tag filter's records, which only its service reads. */
    tags: unknown[];
  };
  events: PriceRangeFilter & {
    distance: number;
    distanceEnabled: boolean;
    startDate: string;
    endDate: string | null;
    eventTypes: string[];
    formats: string[];
    prizeTypes: string[];
    limit: number;
    openOnly: boolean;
    searchLocation: GeoPoint;
  };
  prices: {
    pricePoint: string;
    moverPeriod: string;
    moverType: string;
    moverFormat: string;
    preferredSource?: string;
    preferredPoint?: string;
  };
  general: {
    animateSliders: boolean;
    defaultCurrencyCode: PreferredCurrency | null;
    defaultLandingPage: string;
    /** True lets the device sleep. */
    preventSleepDisabled: boolean;
  };
}

/** Everything the user can set. Kept on the device and, while signed in, with the account. */
export interface Preferences {
  version: number;
  /** The time of the last change, which decides between two copies. */
  updated: string;
  decklistVisualMode: boolean;
  eventDetailsShowMap: boolean;
  offlineData: { cardDB: boolean; wifiOnly: boolean };
  filters: PreferenceFilters;
  location: LocationPreferences;
  notifications: { pushEnabled: boolean; pushAccepted: boolean; settings: NotificationSettings };
  social: { discord: DiscordDetails | null };
  terms: { pairingsAgreed: boolean; ratedApp: unknown };
}
