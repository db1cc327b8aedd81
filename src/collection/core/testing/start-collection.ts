import { TestBed } from '@angular/core/testing';
import { choosePrices } from '#cards/core/testing';
import { pageOf, TEST_USER_ID, mockHttp } from '#core/testing';
import { startDecks, type StartDecksOptions } from '#decks/core/testing';
import type { Binder } from '../records';
import { CollectionService } from '../service';
import { BinderSync } from '../sync';

export const LIST_BINDERS = `GET /users/${TEST_USER_ID}/binders?page=1&limit=50` as const;

/**
 * The real collection and decks services over `mockHttp`. For a signed-in user the first run of
 * the binder sync has ended, and has brought the `remote` binders. Needs false timers.
 */
export async function startCollection(options: StartDecksOptions & { remote?: Binder[] } = {}) {
  const { decks, errors } = await startDecks(options);
  await choosePrices();
  const collection = TestBed.inject(CollectionService);
  await vi.advanceTimersByTimeAsync(0);
  if (options.signedIn !== false) mockHttp.reply(LIST_BINDERS, pageOf(options.remote ?? []));
  await TestBed.inject(BinderSync).settled();
  await vi.advanceTimersByTimeAsync(0);
  return { collection, decks, errors };
}
