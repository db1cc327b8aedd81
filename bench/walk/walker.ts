import type { Page } from '@playwright/test';
import type { SeededRandom } from '../../backend/random/seeded-random';
import { SIZES } from '../../e2e/support';
import { isEditingControl, reachableControls } from './controls';

export interface Step {
  what: string;
  /** The step used a control that is there to change a deck or a binder. */
  edits?: boolean;
}

const KEYS = [
  ...['Escape', 'Escape', 'Tab', 'Tab', 'Shift+Tab', 'Enter', 'Space', 'Backspace', 'F1'],
  ...['ArrowDown', 'ArrowUp', 'ArrowLeft', 'ArrowRight', 'Control+Shift+F', 'Control+Shift+G'],
];
const TEXTS = ['bolt', 't:creature', '4', '"', '<b>(', 'goblin c:r'];
const WINDOWS = [...Object.values(SIZES), { width: 844, height: 390 }];

/** These end the walk's account, or take its records off the device, as they are meant to. */
const AVOIDED = /log ?out|sign out|reset (app|all)|clear (all )?(local )?data/i;

const OVERLAYS =
  ':is(ion-alert, ion-action-sheet, ion-modal, ion-popover, ion-loading):not(.overlay-hidden), dialog[open]';

/** Takes random steps through the application. */
export class Walker {
  constructor(
    private readonly page: Page,
    private readonly random: SeededRandom,
    private readonly urls: string[],
    /** Called when a navigation ends without a page on screen. */
    private readonly onBlank: () => Promise<void>,
  ) {}

  async step(): Promise<Step> {
    const roll = this.random.fraction();
    if (roll < 0.04) return this.jump();
    if (roll < 0.05) return this.reload();
    if (roll < 0.08) return this.resize();
    if (roll < 0.13) return this.goBack();
    if (roll < 0.17) return this.scroll();
    return roll < 0.32 ? this.pressKey() : this.tap();
  }

  async jump(): Promise<Step> {
    const url = this.random.pick(this.urls);
    await this.page.goto(url);
    await this.waitForPage();
    return { what: `open ${url}` };
  }

  /** Tries what a user would to get rid of the open overlays, and tells whether that worked. */
  async closeOverlays(): Promise<boolean> {
    const open = this.page.locator(OVERLAYS).filter({ visible: true });
    for (let attempt = 0; attempt < 12; attempt++) {
      // The last step may have started a page load, under which the reading fails.
      const controls = await reachableControls(this.page).catch(() => []);
      if (controls.length && !(await open.count())) return true;
      const way = controls.find(({ label }) => /^(close|cancel|no|ok|done|back)\b/i.test(label));
      if (way && attempt % 2) await this.page.mouse.click(way.x, way.y);
      else await this.page.keyboard.press('Escape');
      await this.page.waitForTimeout(400);
    }
    return false;
  }

  private async tap(): Promise<Step> {
    const controls = (await reachableControls(this.page)).filter(
      ({ label }) => !AVOIDED.test(label),
    );
    // Left to chance, the main menu would take most taps, and the walk would never get deep.
    const inner = controls.filter(({ within }) => !/side-menu|menu-tabs|tool-buttons/.test(within));
    const offered = inner.length && this.random.fraction() < 0.9 ? inner : controls;
    if (!offered.length) return { what: 'wait' };
    const control = this.random.pick(offered);
    if (this.page.viewportSize()?.width === SIZES.desktop.width) {
      await this.page.mouse.click(control.x, control.y);
    } else {
      await this.page.touchscreen.tap(control.x, control.y);
    }
    const [place] = control.within.split(' ');
    return { what: `tap "${control.label}" in ${place}`, edits: isEditingControl(control) };
  }

  private async pressKey(): Promise<Step> {
    const focus = await this.page.evaluate(() => {
      const focused = document.activeElement as HTMLElement;
      const named = focused.shadowRoot?.querySelector('[aria-label]') ?? focused;
      const tags: string[] = [];
      for (let outer: Element | null = focused; outer; outer = outer.parentElement)
        tags.push(outer.localName);
      const label =
        named.ariaLabel || (focused === document.body ? '' : focused.innerText.slice(0, 60));
      return { label, within: tags.join(' '), isField: focused.matches('input, textarea') };
    });
    const edits = isEditingControl(focus);
    if (focus.isField && this.random.fraction() < 0.6) {
      const text = this.random.pick(TEXTS);
      await this.page.keyboard.type(text, { delay: 10 });
      return { what: `type ${text} into "${focus.label}"`, edits };
    }
    const key = AVOIDED.test(focus.label) ? 'Tab' : this.random.pick(KEYS);
    await this.page.keyboard.press(key);
    return { what: `press ${key} on "${focus.label}"`, edits };
  }

  private async scroll(): Promise<Step> {
    await this.page.mouse.move(300, 300);
    await this.page.mouse.wheel(0, this.random.pick([-600, 400, 1500]));
    return { what: 'scroll' };
  }

  private async resize(): Promise<Step> {
    const size = this.random.pick(WINDOWS);
    await this.page.setViewportSize(size);
    return { what: `resize to ${size.width} × ${size.height}` };
  }

  private async reload(): Promise<Step> {
    await this.page.reload();
    await this.waitForPage();
    return { what: 'reload' };
  }

  private async goBack(): Promise<Step> {
    await this.page.goBack({ timeout: 3000 }).catch(() => null);
    if (!this.page.url().startsWith('http://localhost')) return this.jump();
    await this.waitForPage();
    return { what: 'back' };
  }

  private async waitForPage(): Promise<void> {
    const shown = this.page.locator('ion-router-outlet > .ion-page:visible').first();
    await shown.waitFor({ timeout: 15_000 }).catch(() => this.onBlank());
    await this.page.waitForTimeout(400);
  }
}
