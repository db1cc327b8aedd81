import { getQueryParam, inAppUrl } from '#core';

/** The start options in the URL at which the application was opened, such as `theme`. */
export interface InitializationOptions {
  deeplinkURL?: string;
  /** The application is shown inside another site's page. */
  embedded: boolean;
  theme?: string;
}

export function getInitializationOptions(href?: string): InitializationOptions {
  return {
    deeplinkURL: inAppUrl(getQueryParam('deeplinkURL', href)),
    embedded: !!getQueryParam('embedded', href),
    theme: getQueryParam('theme', href) || undefined,
  };
}
