/*
 * Plays one user's visit from sign-in to the Back button, on any browser that offers the remote
 * interface. It is a generator: each name is yielded before its step runs, and the step itself
 * runs when the caller asks for the next name. An error therefore surfaces while the caller still
 * holds the name of the step that failed. The steps build on each other, as the deck made midway
 * is what later pages are recognised by.
 */
import type { TestAccount } from '../../backend/testing';
import type { Server } from '../support/server';
import type { RemoteBrowser } from './remote-browser';
import { RemotePage } from './remote-page';

const ENTER = '\uE007';
/** How often another URL takes the place of a page that has only just appeared. */
const HASTY_VISITS = 5;

/** Walks through the application, and gives the name of each step as it begins. */
export async function* journey(browser: RemoteBrowser, server: Server): AsyncGenerator<string> {
  const page = new RemotePage(browser);

  yield 'start';
  await signIn(browser, page, server);
  await browser.open(server.url);
  await page.find({ selector: 'h2', text: 'Latest Spoilers' });

  yield 'search';
  await page.click({ selector: 'ion-menu a', text: 'Cards & Prices' });
  await page.click({ selector: 'input[type=search]' });
  await page.type(`lightning bolt${ENTER}`);

  yield 'open a card';
  await page.click({ selector: 'a.tile', text: 'Lightning Bolt' });
  await page.find({ selector: 'ion-segment-button', text: 'Versions' });

  yield 'make a deck';
  await browser.open(`${server.url}/decks`);
  await page.click({ selector: 'ion-button', text: 'Create new' });
  await page.click({ selector: 'input', text: 'Deck name' });
  await page.type('Goblins');
  await page.click({ selector: 'ion-button', text: 'Continue' });
  await page.find({ selector: 'h1', text: 'Goblins' });

  yield 'open other URLs as soon as a page stands';
  for (let visit = 0; visit < HASTY_VISITS; visit++) {
    await browser.open(`${server.url}/beta`);
    await page.find({ selector: 'ion-content', text: 'Back to Quivane' });
    await browser.open(`${server.url}/decks`);
    await page.find({ selector: 'ion-content', text: 'Goblins' });
  }

  yield 'reload';
  // The mark lives on the window object and vanishes with it. Without it, the old page, which
  // shows the same deck, could pass for the reloaded one.
  await browser.run('window.isOld = true');
  await browser.reload();
  await page.until('the reload', 'return !window.isOld');
  await page.find({ selector: 'ion-content', text: 'Goblins' });

  yield 'Back';
  // The last visit went from /beta to /decks, and a reload adds no history entry, so one step back
  // leads to /beta.
  await browser.back();
  await page.find({ selector: 'ion-content', text: 'Back to Quivane' });
}

async function signIn(browser: RemoteBrowser, page: RemotePage, server: Server): Promise<void> {
  const account: TestAccount = await server.signUp();
  const record = {
    ...account.user,
    token: { token: account.token, expires: Number.MAX_SAFE_INTEGER },
  };
  // Local storage belongs to an origin, so a page of this server must be open before anything is
  // written. The icon will do, and the application first starts with the account already stored.
  await browser.open(`${server.url}/icon.svg`);
  await page.until('the sign-in', `return location.pathname === '/icon.svg'`);
  // The inner JSON.stringify makes the text to be stored, the outer one turns that text into a
  // quoted string literal for the script.
  await browser.run(`
    localStorage.setItem('qv_a_t', ${JSON.stringify(JSON.stringify(record.token))});
    localStorage.setItem('qv_a_t_user', ${JSON.stringify(JSON.stringify(record))});`);
}
