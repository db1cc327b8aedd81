import { getQueryParam, inAppAddress } from '#core';

/** What the URL at which the application was opened asks of it. */
export interface InitializationOptions {
  deeplinkURL?: string;
  /** The application is shown inside another site's page. */
  embedded: boolean;
  theme?: string;
}

export function getInitializationOptions(href?: string): InitializationOptions {
  return {
    deeplinkURL: inAppAddress(getQueryParam('deeplinkURL', href)),
    embedded: !!getQueryParam('embedded', href),
    theme: getQueryParam('theme', href) || undefined,
  };
}
