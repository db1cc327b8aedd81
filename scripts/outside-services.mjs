const originOf = (url) => URL.parse(url ?? '')?.origin ?? [];

/** What the scripts of these origins load in turn, by their makers' advice on CSP. */
const LOADED_IN_TURN = {
  'https://www.googletagmanager.com': [
    'https://*.googletagmanager.com',
    'https://*.google-analytics.com',
  ],
  'https://widget.intercom.io': ['https://js.intercomcdn.com', 'https://app.intercom.io'],
};

/**
 * The origins whose scripts a build with these settings runs, for the page's content security
 * policy. The default URLs are those of `Environment`.
 */
export function scriptOriginsOf(settings) {
  const urls = [
    settings.ANALYTICS_ID && (settings.ANALYTICS_SCRIPT_URL || 'https://www.googletagmanager.com'),
    settings.SUPPORT_CHAT_ID && settings.SUPPORT_CHAT_SCRIPT_URL,
    (settings.FIREBASE_API_KEY || settings.FIREBASE_CLIENT_ID) &&
      (settings.ONE_TAP_SCRIPT_URL || 'https://accounts.google.com'),
    // Firebase's sign-in pop-up talks to the page through a script from here.
    settings.FIREBASE_API_KEY && 'https://apis.google.com',
  ];
  const origins = urls
    .flatMap((url) => originOf(url?.replace(/^\/\//, 'https://')))
    .flatMap((origin) => [origin, ...(LOADED_IN_TURN[origin] ?? [])]);
  return [...new Set(origins)];
}

/** The files of a build that hold a library which these settings switch off. */
export function switchedOffFiles(stats, settings) {
  if (settings.FIREBASE_API_KEY) return [];
  const isFirebase = ([source, { bytesInOutput }]) =>
    bytesInOutput > 0 && /^node_modules\/@?firebase\//.test(source);
  return Object.entries(stats.outputs)
    .filter(([, { inputs }]) => Object.entries(inputs).some(isFirebase))
    .map(([name]) => name);
}
