// Drivers for the shared components, so that a page's test needn't know their markup.
import { expect, type Locator, type Page } from '@playwright/test';

type Scope = Page | Locator;

/** Replaces a field's text key by key. `fill()` would hide a field that can't be typed into. */
export async function typeText(field: Locator, text: string): Promise<void> {
  await field.press('ControlOrMeta+a');
  if (text) await field.pressSequentially(text);
  else await field.press('Delete');
}

/** A `qv-search-bar`, by its accessible name if the scope has several. */
export function searchBar(scope: Scope, name?: string) {
  const field = scope.getByRole('searchbox', { name });
  /** The click keeps the focus, which the field loses 150 ms after an earlier Enter. */
  const type = async (text: string) => {
    await field.click();
    await typeText(field, text);
  };
  return {
    field,
    type,
    async submit(text: string): Promise<void> {
      await type(text);
      await field.press('Enter');
    },
    /** After Enter the field keeps the focus, and so the keys, for another 150 ms. */
    left: () => expect(field).not.toBeFocused(),
  };
}

/** The first `qv-selectable` in the scope, and the dialog that it opens. */
export function selectable(scope: Locator) {
  const dialog = scope.page().locator('ion-modal:has(qv-selectable-modal)');
  return {
    dialog,
    open: (by: 'click' | 'tap' = 'click') => scope.locator('qv-selectable button').first()[by](),
    filter: (text: string) => searchBar(dialog).type(text),
  };
}

/** The open menu of `ActionMenuService` or of a `qv-choice`. */
export function actionMenu(page: Page) {
  const sheet = page.locator('ion-action-sheet');
  const entry = (name: string | RegExp) => sheet.getByRole('button', { name, exact: true });
  return {
    sheet,
    entry,
    /** Picks an entry, and waits until this menu has gone. The entry may open another. */
    async choose(name: string | RegExp): Promise<void> {
      const id = await sheet.getAttribute('id');
      await entry(name).click();
      await expect(page.locator(`ion-action-sheet[id="${id}"]`)).toHaveCount(0);
    },
  };
}

/** A minus or plus. Its label goes on with the card and the count, as in "… of Opt: 2". */
export const step = (scope: Scope, way: 'Decrease' | 'Increase') =>
  scope.getByRole('button', { name: `${way} quantity` });

/** The card tiles that are drawn now. A virtual grid draws only those near the screen. */
export function tiles(scope: Scope) {
  return {
    all: scope.locator('a.tile'),
    /** The tile of the open card. */
    selected: scope.locator('a.tile[aria-current]'),
  };
}

/** Keeps a toast with "Undo" up until it is answered, which a slow machine may take long to do. */
export async function holdUndoToasts(page: Page): Promise<void> {
  await page.addInitScript(() =>
    document.addEventListener('ionToastWillPresent', ({ target }) => {
      const toast = target as HTMLIonToastElement;
      const texts = toast.buttons?.map((one) => (typeof one === 'string' ? one : one.text));
      if (texts?.includes('Undo')) toast.duration = 0;
    }),
  );
}
