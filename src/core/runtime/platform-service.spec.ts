/*
 * Checks how platform tags turn into answers about the platform, and how keyboard events reach the
 * page's styles. Each test builds its service through one helper that fakes the tags and the
 * device. Keyboard events are then emitted on the fake device and read back from the root element,
 * which the tests share and therefore clean afterwards.
 */
import { TestBed } from '@angular/core/testing';
import type { Platforms } from '@ionic/core/components';
import { TestDevice } from '#platform/testing';
import { provideTestCore, provideTestPlatform } from '../testing';
import { PlatformService } from './platform-service';

describe('PlatformService', () => {
  const root = document.documentElement;
  let device: TestDevice;

  // Makes a new device each time, so no listener from an earlier test hears the events of this
  // one.
  function on(...tags: Platforms[]): PlatformService {
    device = new TestDevice();
    TestBed.configureTestingModule({
      providers: [provideTestCore(), provideTestPlatform(...tags), device.providers],
    });
    return TestBed.inject(PlatformService);
  }

  afterEach(() => {
    root.removeAttribute('style');
    root.classList.remove('keyboard--visible');
  });

  // The tags alone decide. "desktop" with "capacitor" is a phone build on a computer, hence
  // emulated; "desktop" with "electron" is native but neither web nor emulated.
  it.each<[Platforms[], string, string[]]>([
    [['desktop'], 'Browser', ['isWeb', 'isFullscreenSupported']],
    [['pwa', 'mobile'], 'Browser', ['isInstalled']],
    [['android', 'capacitor'], 'Android', ['isWeb', 'isNative', 'isInstalled']],
    [['desktop', 'capacitor'], 'iOS', ['isWeb', 'isNative', 'isInstalled', 'isEmulated']],
    [['desktop', 'electron'], 'iOS', ['isNative', 'isInstalled']],
  ])('on %j is called %s, with %j', (tags, name, facts) => {
    const platform = on(...tags);
    const all = [
      'isWeb',
      'isNative',
      'isInstalled',
      'isEmulated',
      'isFullscreenSupported',
    ] as const;
    // The filter keeps the order of the list above, so the facts in each row must be written in
    // that order.
    expect([platform.getPlatformName(), all.filter((fact) => platform[fact]())]).toEqual([
      name,
      facts,
    ]);
  });

  // A height of 100 still counts as no keyboard, and 101 is the first that shows. Android ignores
  // the height of keyboardWillShow and takes the one of keyboardDidShow.
  it.each<[Platforms, string, number, string]>([
    ['ios', 'keyboardWillShow', 101, '101px'],
    ['ios', 'keyboardWillShow', 100, '0px'],
    ['android', 'keyboardWillShow', 300, '0px'],
    ['android', 'keyboardDidShow', 300, '300px'],
  ])('on %s, %s of %i makes the keyboard %s', async (system, event, keyboardHeight, expected) => {
    // Must be awaited before the first event, since it adds the listeners and connects the height
    // to the styles.
    await on(system, 'capacitor').initKeyboardStyles();
    device.keyboard.emit(event, { keyboardHeight });
    expect(root.style.getPropertyValue('--keyboard-height')).toBe(expected);
    expect(root.classList.contains('keyboard--visible')).toBe(expected !== '0px');
    // The first notice of hiding is enough to remove the class, on both systems.
    device.keyboard.emit('keyboardWillHide');
    expect(root.classList.contains('keyboard--visible')).toBe(false);
  });

  it('takes a field’s notice for activity, but not for a height', () => {
    const platform = on('ios');
    const seen: unknown[] = [];
    platform.keyboardHeight$.subscribe((height) => seen.push(height));
    platform.keyboardIsActive$.subscribe((active) => seen.push(active));
    platform._keyboardWillShow$.next(null);
    // 0 and false are the starting values of the two streams; null then adds only the true.
    expect(seen).toEqual([0, false, true]);
  });
});
