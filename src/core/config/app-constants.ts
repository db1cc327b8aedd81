import { isPlatform } from '@ionic/core/components';
import { setting } from './build-settings';
import { partnerLink } from './partner-link';

const domain = setting('APP_DOMAIN');
const trackingDomain = setting('TCGPLAYER_TRACKING_DOMAIN');
const trackingPrefix = setting('TCGPLAYER_TRACKING_PREFIX');

export class AppConstants {
  static readonly APP_NAME = 'Quivane MTG';
  static readonly SITE_NAME = 'Quivane Unified';
  static readonly APP_DESC = setting('APP_DESC', 'Cards, prices, decks and your collection.');
  static readonly APP_DOMAIN = domain || location.host;
  /** Where shared links point: the public site, or this very page while there is none. */
  static readonly APP_URL = domain ? `https://www.${domain}` : location.origin;
  /** Links on this domain and below it are short links to decks. */
  static readonly SHORT_LINK_DOMAIN = setting('SHORT_LINK_DOMAIN');
  static readonly APP_ID_GOOGLE = setting('APP_ID_GOOGLE');
  static readonly APP_ID_IOS = setting('APP_ID_IOS');
  static readonly DISCORD_URL = setting('DISCORD_URL');
  static readonly DISCORD_AVATAR_URL = setting('DISCORD_AVATAR_URL');
  /** Who runs the service; empty when the build names nobody. */
  static readonly OPERATOR_NAME = setting('LEGAL_NAME');
  static readonly LEGAL_NAME = AppConstants.OPERATOR_NAME || 'Quivane';
  /** With ";" between the lines: "1 Main Street; 12345 Town; Country". */
  static readonly LEGAL_ADDRESS = setting('LEGAL_ADDRESS');
  static readonly WIKI_URL = setting('WIKI_URL').replace(/\/$/, '');
  static readonly ARTICLES_URL = setting('ARTICLES_URL');
  static readonly SHOP_URL = setting('SHOP_URL');

  static readonly PLATFORM_HYBRID = (['hybrid', 'capacitor', 'cordova', 'electron'] as const).some(
    (tag) => isPlatform(tag),
  );
  static readonly SWIPE_GESTURE = isPlatform('mobile') && isPlatform('ios');
  static readonly SWIPE_TRANSITION_IOS = AppConstants.SWIPE_GESTURE;

  static readonly AFFILIATE = {
    tcgplayer_url_tracking_domain: trackingDomain,
    tcgplayer_url_tracking_prefix: trackingPrefix,
    tcgplayer_tracking_url: (url: string) => partnerLink(url, trackingDomain, trackingPrefix),
  };
}
