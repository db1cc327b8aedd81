import { componentOnReady } from '@ionic/core/components';

/** Resolves once an element of Ionic has drawn its insides; for any other element, at once. */
export function whenElementReady(element: HTMLElement): Promise<void> {
  if (!element.localName.startsWith('ion-')) return Promise.resolve();
  return new Promise((resolve) => componentOnReady(element, () => resolve()));
}
