import { inject, InjectionToken, type Provider } from '@angular/core';
import { Environment } from '../config';

export interface ServiceAddressOptions {
  /** Base URL of a back end, without a closing slash. */
  serviceUrl?: string;
}

export const QvApiDefaultConfig: ServiceAddressOptions = { serviceUrl: Environment.API_URL };

export const QvApiForRootOptions = new InjectionToken<ServiceAddressOptions | undefined>(
  'QvApiForRootOptions',
  { factory: () => undefined },
);

/** The back end of every area that names none of its own. */
export const QvApiConfig = new InjectionToken<ServiceAddressOptions>('QvApiConfig', {
  factory: () => inject(QvApiForRootOptions) ?? QvApiDefaultConfig,
});

export const QvApiModule = {
  forRoot: (config?: ServiceAddressOptions): Provider[] => [
    { provide: QvApiForRootOptions, useValue: config },
  ],
};

/** Every URL handed to an area so far. Only these ever receive the sign-in token. */
export const SERVICE_ADDRESSES = new InjectionToken<string[]>('SERVICE_ADDRESSES', {
  factory: () => [],
});

/** Chooses an area's URL and lists it in `SERVICE_ADDRESSES`. Needs an injection context. */
export function serviceUrlFactory(
  config: ServiceAddressOptions,
  options?: ServiceAddressOptions,
): string {
  const address = options?.serviceUrl || config.serviceUrl || '';
  inject(SERVICE_ADDRESSES).push(address);
  return address;
}

export interface BackEndArea {
  readonly options: InjectionToken<ServiceAddressOptions | undefined>;
  readonly address: InjectionToken<string>;
  /** Points the area at another URL than its default. */
  forRoot(options?: ServiceAddressOptions): Provider[];
}

/**
 * Declares an area that talks to a back end. Its URL works without any set-up.
 *
 *     export const DecksModule = backEndArea('Decks');
 *     export const DecksServiceAddress = DecksModule.address;
 */
export function backEndArea(name: string, backEnd: 'main' | 'legacy' = 'main'): BackEndArea {
  const defaults = backEnd === 'legacy' ? { serviceUrl: Environment.API_URL_LEGACY } : undefined;
  const options = new InjectionToken<ServiceAddressOptions | undefined>(`${name}ForRootOptions`, {
    factory: () => undefined,
  });
  const address = new InjectionToken<string>(`${name}ServiceAddress`, {
    factory: () => serviceUrlFactory(inject(QvApiConfig), inject(options) ?? defaults),
  });
  return { options, address, forRoot: (useValue) => [{ provide: options, useValue }] };
}

export const LegacyModule = backEndArea('Legacy', 'legacy');
export const LegacyForRootOptions = LegacyModule.options;
/** The legacy back end, for whatever has no area of its own. */
export const LegacyServiceAddress = LegacyModule.address;
