/*
 * Builds providers for tests that run without a network or a device. One list sets up storage,
 * sign-in and unsent items and puts Angular's testing backend under `HttpClient`, so a request
 * stays open until the test answers it. The other function replaces Ionic's `Platform` with a
 * plain object.
 */
import { provideHttpClientTesting } from '@angular/common/http/testing';
import type { EnvironmentProviders, Provider } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import type { Platforms } from '@ionic/core/components';
import { Subject } from 'rxjs';
import { provideTestStorage, type TestDisk } from '#platform/testing';
import { AuthModule } from '../auth';
import { provideUnsentItems } from '../sync';

/** The real services over a disk in memory and `mockHttp`. Pass a disk again to play a restart. */
export function provideTestCore(disk?: TestDisk): (Provider | EnvironmentProviders)[] {
  return [
    provideTestStorage(disk),
    ...AuthModule.forRoot(),
    provideUnsentItems(),
    provideHttpClientTesting(),
  ];
}

/** Makes Ionic report these tags: `provideTestPlatform('ios', 'mobile', 'capacitor')`. */
export function provideTestPlatform(...tags: Platforms[]): Provider {
  const backButton = new Subject() as Platform['backButton'];
  // An event emitted here must carry a `register` function, as Ionic's own does. Each subscriber
  // passes its priority and handler to it, and the handler runs only if the emitter then calls it.
  backButton.subscribeWithPriority = (priority, handler) =>
    backButton.subscribe((event) => event.register(priority, handler));
  const useValue: Partial<Platform> = {
    is: (tag) => tags.includes(tag),
    platforms: () => tags,
    ready: async () => 'dom',
    width: () => innerWidth,
    height: () => innerHeight,
    backButton,
    keyboardDidShow: new Subject(),
    keyboardDidHide: new Subject(),
    pause: new Subject(),
    resume: new Subject(),
    resize: new Subject(),
  };
  return { provide: Platform, useValue };
}
