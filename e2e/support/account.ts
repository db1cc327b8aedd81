import { expect, type Locator, type Page } from '@playwright/test';

type Scope = Page | Locator;

export const button = (scope: Scope, name: string) =>
  scope.getByRole('button', { name, exact: true });
export const field = (scope: Scope, name: string) =>
  scope.getByRole('textbox', { name, exact: true });
export const mainMenu = (page: Page) => page.getByRole('navigation', { name: 'Main' });

/** Opens the login modal from the menu, and gives it once it stands still. */
export async function openLoginModal(page: Page): Promise<Locator> {
  await button(mainMenu(page), 'Log in').click();
  const modal = page.locator('ion-modal');
  await field(modal, 'Email').click();
  await settle(modal);
  return modal;
}

/** Waits for the end of whatever slides or fades. */
export async function settle(part: Locator): Promise<void> {
  await part.evaluate((element) =>
    Promise.allSettled(
      [element, element.shadowRoot]
        .flatMap((root) => root?.getAnimations({ subtree: true }) ?? [])
        .filter(({ effect }) => effect?.getTiming().iterations !== Infinity)
        .map(({ finished }) => finished),
    ),
  );
}

export async function submitLogin(
  scope: Scope,
  { email, password }: { email: string; password: string },
): Promise<void> {
  await field(scope, 'Email').fill(email);
  await field(scope, 'Password').fill(password);
  // Enter does nothing while the form's submit button, which Ionic adds, is still disabled.
  await expect(scope.locator('form[slot=front] > button[type=submit]')).toBeEnabled();
  await field(scope, 'Password').press('Enter');
}

/** Signs in on the way to the account page. */
export async function openAccount(
  page: Page,
  account: { email: string; password: string },
): Promise<void> {
  await page.goto('/account');
  await submitLogin(page, account);
  await expect(field(page, 'Email address')).toHaveValue(account.email);
  await expect(page.locator('ion-loading')).toHaveCount(0);
}

/** Everything that the site keeps on the device, as one text. */
export function storedText(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const result = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const found: unknown[] = [{ ...localStorage }, { ...sessionStorage }, document.cookie];
    for (const { name = '' } of await indexedDB.databases()) {
      const database = await result(indexedDB.open(name));
      for (const table of Array.from(database.objectStoreNames)) {
        const store = database.transaction(table).objectStore(table);
        found.push(await Promise.all([result(store.getAllKeys()), result(store.getAll())]));
      }
      database.close();
    }
    return JSON.stringify(found);
  });
}
