/*
 * Gathers the settings of the build into one object and its version into another, both worked out
 * once as the module loads. A setting that is missing or empty gives its fallback, or an empty
 * string. The URL settings are also resolved against the page's origin, so one that cannot be
 * parsed throws here and stops the import. For the socket only the leading "http" is swapped,
 * which turns "https" into "wss". The flags production and test both hang on BUILD.production:
 * undefined gives false and true, an explicit false gives false for both.
 */
import { urlSetting, BUILD, setting } from './build-settings';
import { type BuildVersion, DEVELOPMENT_VERSION } from './build-version';

/** The settings of this build. An outside service whose setting is empty is off. */
export const Environment = {
  production: BUILD.production ?? false,
  staging: false,
  /** The unit tests are the only build that the build script has no hand in. */
  test: BUILD.production === undefined,
  firebase: {
    clientId: setting('FIREBASE_CLIENT_ID'),
    apiKey: setting('FIREBASE_API_KEY'),
    authDomain: setting('FIREBASE_AUTH_DOMAIN'),
    databaseURL: setting('FIREBASE_DATABASE_URL'),
    projectId: setting('FIREBASE_PROJECT_ID'),
    storageBucket: setting('FIREBASE_STORAGE_BUCKET'),
    messagingSenderId: setting('FIREBASE_MESSAGING_SENDER_ID'),
    appId: setting('FIREBASE_APP_ID'),
    measurementId: setting('FIREBASE_MEASUREMENT_ID'),
    vapidKey: setting('FIREBASE_VAPID_KEY'),
  },
  API_URL: urlSetting('API_URL', '/api'),
  API_URL_LEGACY: urlSetting('API_URL_LEGACY', '/api/v1'),
  WEBSOCKET_URL: urlSetting('WEBSOCKET_URL', '/api/live').replace(/^http/, 'ws'),
  images: {
    SETS_HOST: urlSetting('SETS_HOST', '/api/images'),
    SETS_PATH: setting('SETS_PATH', '/sets/'),
    PROXY_URL: urlSetting('IMAGE_PROXY_URL', '/api/images/resize'),
    AVATAR_URL: setting('AVATAR_URL'),
  },
  vendors: {
    CARDHOARDER_URL: urlSetting('CARDHOARDER_URL', 'https://www.cardhoarder.com'),
    CARDHOARDER_AFFILIATE: setting('CARDHOARDER_AFFILIATE'),
    CARDKINGDOM_URL: urlSetting('CARDKINGDOM_URL', 'https://www.cardkingdom.com'),
    CARDKINGDOM_PARTNER: setting('CARDKINGDOM_PARTNER'),
    TCGPLAYER_URL: urlSetting('TCGPLAYER_URL', 'https://www.tcgplayer.com'),
    TCGPLAYER_PARTNER: setting('TCGPLAYER_PARTNER'),
  },
  TOUR_DECK_ID: setting('TOUR_DECK_ID', '23bf4d11-1735-42d1-bba1-4b88d9600e7e'),
  TOUR_BINDER_ID: setting('TOUR_BINDER_ID', '1af8acec-af83-4f7a-b792-c45acda8207c'),
  ANALYTICS_ID: setting('ANALYTICS_ID'),
  ANALYTICS_SCRIPT_URL: setting('ANALYTICS_SCRIPT_URL', 'https://www.googletagmanager.com/gtag/js'),
  ONE_TAP_SCRIPT_URL: setting('ONE_TAP_SCRIPT_URL', 'https://accounts.google.com/gsi/client'),
  SUPPORT_EMAIL: setting('SUPPORT_EMAIL'),
  CRASH_REPORT_KEY: setting('CRASH_REPORT_KEY'),
  SUPPORT_CHAT_ID: setting('SUPPORT_CHAT_ID'),
  SUPPORT_CHAT_SCRIPT_URL: setting('SUPPORT_CHAT_SCRIPT_URL'),
  SUPPORT_CHAT_FUNCTION: setting('SUPPORT_CHAT_FUNCTION'),
};

/**
 * The placeholder version has no semver and no time, so readers must allow for null there, and
 * buildTimeOf answers with the epoch.
 */
export const BUILD_VERSION: BuildVersion = BUILD.version ?? DEVELOPMENT_VERSION;
