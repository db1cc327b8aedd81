import path from 'node:path';

export interface Settings {
  /** 0 takes any free port. */
  port: number;
  host: string;
  /** Where people reach the back end: "https://cards.example.org". */
  publicUrl?: string;
  dataDir: string;
  appDir: string;
  /** A bulk card file, plain or gzipped. Without one the sample is served. */
  catalogue?: string;
  /** A bulk file of rulings for those cards, plain or gzipped. */
  rulings?: string;
  pictures: 'drawn' | 'remote';
  /**
   * The administrators' e-mail addresses, in lower case. One counts once its owner has confirmed
   * it.
   */
  adminEmails: string[];
  /** Likewise those of the beta testers, who may join shared game tables. */
  betaEmails: string[];
  /** The invitation to the community's chat server; empty when there is none. */
  chatInviteUrl: string;
  /** Further hosts whose scripts the page may run: "cdn.example.org", "https://*.example.org". */
  scriptHosts: string[];
  /** The hosts to which the form bridge posts without asking. */
  vendorHosts: string[];
  /** The ids of the deck and the binder that the guided tours open. */
  tourDeckId: string;
  tourBinderId: string;
}

const SCRIPT_HOST = /^(https?:\/\/)?(\*\.)?[a-z\d.-]+(:\d+)?(\/[\w./%~-]*)?$/i;

/** The application's settings for the vendors, with its defaults. */
const VENDOR_URLS = {
  TCGPLAYER_URL: 'https://www.tcgplayer.com',
  TCGPLAYER_TRACKING_DOMAIN: '',
  CARDKINGDOM_URL: 'https://www.cardkingdom.com',
  CARDHOARDER_URL: 'https://www.cardhoarder.com',
};

const emailsIn = (list = ''): string[] => list.toLowerCase().match(/[^\s,;]+/g) ?? [];

/** Reads the settings from environment variables; throws on a value that makes no sense. */
export function readSettings(env: Record<string, string | undefined>): Settings {
  const port = Number(env['PORT'] || 8100);
  if (!Number.isInteger(port) || port < 0 || port > 65535) {
    throw new Error(`PORT must be a number from 0 to 65535, not "${env['PORT']}".`);
  }
  const pictures = env['PICTURES'] || 'drawn';
  if (pictures !== 'drawn' && pictures !== 'remote') {
    throw new Error(`PICTURES must be "drawn" or "remote", not "${pictures}".`);
  }
  const publicUrl = env['PUBLIC_URL'] ? URL.parse(env['PUBLIC_URL']) : undefined;
  if (publicUrl === null || (publicUrl && !/^https?:\/\/[^/?#]+\/$/.test(publicUrl.href))) {
    throw new Error(
      `PUBLIC_URL must be like "https://cards.example.org", not "${env['PUBLIC_URL']}".`,
    );
  }
  const scriptHosts = env['SCRIPT_HOSTS']?.match(/[^\s,]+/g) ?? [];
  const noHost = scriptHosts.find((host) => !SCRIPT_HOST.test(host));
  if (noHost) throw new Error(`SCRIPT_HOSTS must be a list of hosts, and "${noHost}" is none.`);
  return {
    port,
    host: env['HOST'] || 'localhost',
    publicUrl: publicUrl?.origin,
    dataDir: path.resolve(env['DATA_DIR'] || 'data'),
    appDir: path.resolve(env['APP_DIR'] || 'dist/app'),
    catalogue: env['CATALOGUE'] ? path.resolve(env['CATALOGUE']) : undefined,
    rulings: env['RULINGS'] ? path.resolve(env['RULINGS']) : undefined,
    pictures,
    adminEmails: emailsIn(env['ADMIN_EMAILS']),
    betaEmails: emailsIn(env['BETA_EMAILS']),
    chatInviteUrl: env['DISCORD_URL'] ?? '',
    tourDeckId: env['TOUR_DECK_ID'] || '23bf4d11-1735-42d1-bba1-4b88d9600e7e',
    tourBinderId: env['TOUR_BINDER_ID'] || '1af8acec-af83-4f7a-b792-c45acda8207c',
    scriptHosts,
    vendorHosts: Object.entries(VENDOR_URLS).flatMap(([name, fallback]) => {
      const value = env[name] || fallback;
      return URL.parse(value.includes('//') ? value : `https://${value}`)?.host ?? [];
    }),
  };
}
