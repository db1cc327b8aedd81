import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { ROOT } from './run.mjs';

/** The only variables of the environment that enter a build. The README explains each. */
const SETTINGS = [
  'API_URL',
  'API_URL_LEGACY',
  'WEBSOCKET_URL',
  'SETS_HOST',
  'SETS_PATH',
  'IMAGE_PROXY_URL',
  'APP_DOMAIN',
  'APP_DESC',
  'SHORT_LINK_DOMAIN',
  'APP_ID_GOOGLE',
  'APP_ID_IOS',
  'DISCORD_URL',
  'DISCORD_AVATAR_URL',
  'LEGAL_NAME',
  'LEGAL_ADDRESS',
  'WIKI_URL',
  'ARTICLES_URL',
  'SHOP_URL',
  'TOUR_DECK_ID',
  'TOUR_BINDER_ID',
  'CARDHOARDER_URL',
  'CARDHOARDER_AFFILIATE',
  'CARDKINGDOM_URL',
  'CARDKINGDOM_PARTNER',
  'TCGPLAYER_URL',
  'TCGPLAYER_PARTNER',
  'TCGPLAYER_TRACKING_DOMAIN',
  'TCGPLAYER_TRACKING_PREFIX',
  'FIREBASE_CLIENT_ID',
  'FIREBASE_API_KEY',
  'FIREBASE_AUTH_DOMAIN',
  'FIREBASE_DATABASE_URL',
  'FIREBASE_PROJECT_ID',
  'FIREBASE_STORAGE_BUCKET',
  'FIREBASE_MESSAGING_SENDER_ID',
  'FIREBASE_APP_ID',
  'FIREBASE_MEASUREMENT_ID',
  'FIREBASE_VAPID_KEY',
  'ANALYTICS_ID',
  'CRASH_REPORT_KEY',
  'SUPPORT_CHAT_ID',
  'SUPPORT_CHAT_SCRIPT_URL',
  'SUPPORT_CHAT_FUNCTION',
  'ANALYTICS_SCRIPT_URL',
  'ONE_TAP_SCRIPT_URL',
  'AVATAR_URL',
  'SUPPORT_EMAIL',
];

export function readSettings() {
  return Object.fromEntries(SETTINGS.map((name) => [name, process.env[name]]));
}

function describeSources() {
  try {
    const args = ['describe', '--tags', '--long', '--always', '--dirty', '--match', 'v[0-9]*'];
    return execFileSync('git', args, { cwd: ROOT, stdio: 'pipe', encoding: 'utf8' }).trim();
  } catch {
    // Sources from an archive have no history.
    return '';
  }
}

function readVersion() {
  const { version } = JSON.parse(readFileSync(path.join(ROOT, 'package.json'), 'utf8'));
  const [major, minor, patch] = version.split('.').map((piece) => parseInt(piece, 10));
  const raw = describeSources();
  const [, tag = '', distance = '', hash = '', dirty] =
    /^(?:(.+)-(\d+)-g)?([0-9a-f]+)(-dirty)?$/.exec(raw) ?? [];
  return {
    version,
    hash,
    tag,
    distance,
    suffix: tag ? raw.slice(tag.length + 1) : raw,
    raw,
    semver: { major, minor, patch, version },
    semverString: hash ? `${version}+${hash}` : version,
    dirty: !!dirty,
    time: new Date().toISOString(),
  };
}

/** The arguments that hand the settings to the application's `build-settings.ts`. */
export function settingArguments({ production }) {
  const build = {
    production,
    values: readSettings(),
    version: production ? readVersion() : undefined,
  };
  // As a string: for an object the bundler adds a call to the top of every module, which makes
  // every chunk depend on the main file.
  return ['--define', `QUIVANE_BUILD=${JSON.stringify(JSON.stringify(build))}`];
}
