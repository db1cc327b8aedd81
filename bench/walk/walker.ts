import type { Page } from '@playwright/test';
import type { SeededRandom } from '../../backend/random/seeded-random';
import { SIZES } from '../../e2e/support';
import { type Control, focusedControl, isEditingControl, reachableControls } from './controls';

const KEYS = [
  ...['Escape', 'Escape', 'Tab', 'Tab', 'Shift+Tab', 'Enter', 'Space', 'Backspace', 'F1'],
  ...['ArrowDown', 'ArrowUp', 'Control+Shift+F', 'Control+Shift+G'],
];
/** On a deck or binder that is being edited, these pick an entry and change its quantity. */
const EDITING_KEYS = [
  ...['Escape ArrowDown ArrowLeft', 'Escape ArrowDown ArrowDown ArrowLeft'],
  ...['Escape ArrowDown ArrowRight', 'ArrowLeft', 'ArrowRight', 'Control+z'],
];
/** These lock a deck or binder, after which there is little left to edit. */
const LOCKING = /^(save|cancel|edit mode)\b/i;
const UNLOCKING = /^edit$|\bunlock/i;
const TEXTS = ['bolt', 't:creature', '4', '"', '<b>(', 'goblin c:r', '3 Shock\n2 Lightning Bolt'];
const WINDOWS = Object.values(SIZES);

/** These end the walk's account, or take its records off the device, as they are meant to. */
const AVOIDED =
  /log ?out|sign out|delete (my |your )?account|reset (app|all|pass)|clear (all )?(local )?data/i;

const LONGEST_SETTLING_MS = 1500;

const MENUS = /side-menu|menu-tabs|tool-buttons|nav-menu-item|qv-logo/;

const OVERLAYS =
  ':is(ion-alert, ion-action-sheet, ion-modal, ion-popover, ion-loading):not(.overlay-hidden), dialog[open]';

/** Takes random steps through the application. */
export class Walker {
  private edits = false;

  constructor(
    readonly page: Page,
    private readonly random: SeededRandom,
    private readonly urls: string[],
    /** Called when a navigation ends without a page on screen. */
    private readonly onBlank: () => Promise<void>,
  ) {
    page.on('popup', (popup) => void popup.close());
    page.on('filechooser', () => undefined);
  }

  /** Takes a step that may change decks and binders, and tells which. */
  edit(): Promise<string> {
    this.edits = true;
    return this.step();
  }

  /** Takes a step that changes no deck or binder, and tells which. */
  read(): Promise<string> {
    this.edits = false;
    return this.step();
  }

  /** Saves the deck or binder on screen, and locks it. */
  async save(): Promise<string> {
    await this.page.keyboard.press('Control+s');
    return 'save';
  }

  /** Goes to a URL. The application stays loaded, as it does when the user presses "Forward". */
  async open(url: string): Promise<string> {
    const goForward = (url: string) => {
      history.pushState(null, '', url);
      dispatchEvent(new PopStateEvent('popstate'));
    };
    // The last step may have started a page load, under which this fails.
    if (this.isInside()) await this.page.evaluate(goForward, url).catch(() => this.page.goto(url));
    else await this.page.goto(url);
    await this.waitForPage();
    return `open ${url}`;
  }

  /** Waits until the page has added or removed nothing for a moment. */
  async settle(quietMillis = 60): Promise<void> {
    const settled = this.page.evaluate(
      async ([quietMillis, longest]) => {
        const start = performance.now();
        let lastChange = start;
        const observer = new MutationObserver(() => (lastChange = performance.now()));
        observer.observe(document, { subtree: true, childList: true });
        while (performance.now() < Math.min(lastChange + quietMillis, start + longest))
          await new Promise((resolve) => setTimeout(resolve, 20));
        observer.disconnect();
      },
      [quietMillis, LONGEST_SETTLING_MS] as const,
    );
    // The last step may have started a page load, under which this fails.
    await settled.catch(() => undefined);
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

  private async step(): Promise<string> {
    const roll = this.random.fraction();
    if (roll < 0.04) return this.edits ? this.drag() : this.open(this.random.pick(this.urls));
    if (roll < 0.06) return this.reload();
    if (roll < 0.08) return this.resize();
    if (roll < 0.12) return this.goBack();
    if (roll < 0.16) return this.scroll();
    return roll < (this.edits ? 0.6 : 0.34) ? this.pressKey() : this.tap();
  }

  private async tap(): Promise<string> {
    const control = await this.pickControl();
    if (!control) return this.leave();
    if (this.page.viewportSize()?.width === SIZES.desktop.width) {
      await this.page.mouse.click(control.x, control.y);
    } else {
      await this.page.touchscreen.tap(control.x, control.y);
    }
    return `tap ${nameOf(control)}`;
  }

  private async leave(): Promise<string> {
    await this.page.keyboard.press('Escape');
    return 'press Escape, with nothing to tap';
  }

  private async drag(): Promise<string> {
    const [from, to] = [await this.pickControl(), await this.pickControl()];
    if (!from || !to) return this.leave();
    const { mouse } = this.page;
    await mouse.move(from.x, from.y);
    await mouse.down();
    await mouse.move(to.x, to.y, { steps: 8 });
    await mouse.up();
    return `drag ${nameOf(from)} to ${nameOf(to)}`;
  }

  private async pickControl(): Promise<Control | undefined> {
    const controls = (await reachableControls(this.page)).filter(
      (control) =>
        !AVOIDED.test(control.label) &&
        !(this.edits ? LOCKING.test(control.label) : isEditingControl(control)),
    );
    // Left to chance, the main menu would take most taps, and the walk would never get deep.
    const inner = controls.filter(({ within }) => !MENUS.test(within));
    const editing = this.edits ? inner.filter(isEditingControl) : [];
    const unlocking = this.edits ? inner.filter(({ label }) => UNLOCKING.test(label)) : [];
    const quantities = editing.filter(({ label }) => /\bquantity\b/i.test(label));
    const preferred = [unlocking, quantities, editing, inner].find(
      (some) => some.length && this.random.chance(0.7),
    );
    const offered = preferred ?? (this.edits && inner.length ? inner : controls);
    return offered.length ? this.random.pick(offered) : undefined;
  }

  private async pressKey(): Promise<string> {
    const focus = await focusedControl(this.page);
    const mayPress = !AVOIDED.test(focus.label) && (this.edits || !isEditingControl(focus));
    if (focus.isField && mayPress && this.random.chance(0.6)) {
      const text = this.random.pick(TEXTS);
      await this.page.keyboard.press('Control+a');
      await this.page.keyboard.type(text, { delay: 10 });
      return `type ${JSON.stringify(text)} into ${nameOf(focus)}`;
    }
    const keys = this.edits && this.random.chance(0.8) ? EDITING_KEYS : KEYS;
    const pressed = mayPress ? this.random.pick(keys) : 'Tab';
    for (const key of pressed.split(' ')) await this.page.keyboard.press(key);
    return `press ${pressed} on ${nameOf(focus)}`;
  }

  private async scroll(): Promise<string> {
    await this.page.mouse.move(300, 300);
    await this.page.mouse.wheel(0, this.random.pick([-600, 400, 1500]));
    return 'scroll';
  }

  /** Turns the device, or goes on with one of another size. */
  private async resize(): Promise<string> {
    const { width: height, height: width } = this.page.viewportSize() ?? SIZES.phone;
    const size = this.random.chance(0.5) ? { width, height } : this.random.pick(WINDOWS);
    await this.page.setViewportSize(size);
    return `resize to ${size.width} × ${size.height}`;
  }

  private async reload(): Promise<string> {
    await this.page.reload();
    await this.waitForPage();
    return 'reload';
  }

  private async goBack(): Promise<string> {
    await this.page.goBack({ timeout: 3000 }).catch(() => null);
    if (!this.isInside()) return this.open('/decks');
    await this.waitForPage();
    return 'back';
  }

  private async waitForPage(): Promise<void> {
    const pages = this.page.locator('ion-router-outlet > .ion-page:visible');
    const shown = pages.filter({ hasText: /\S/ }).first();
    await shown.waitFor({ timeout: 15_000 }).catch(() => this.onBlank());
    await this.settle(200);
  }

  private isInside(): boolean {
    return this.page.url().startsWith('http://localhost');
  }
}

function nameOf({ label, within }: Pick<Control, 'label' | 'within'>): string {
  return `"${label}" in ${within.split(' ')[0]}`;
}
