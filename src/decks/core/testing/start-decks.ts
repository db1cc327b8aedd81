import { ErrorHandler, type Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Card } from '#cards/core';
import { provideStoredCards } from '#cards/core/testing';
import { AuthService, StorageService } from '#core';
import { provideTestCore, provideTestPlatform, signIn } from '#core/testing';
import type { TestDisk } from '#platform/testing';
import { DecksService } from '../service';

export interface StartDecksOptions {
  /** The cards that are on the device. */
  cards?: readonly Card[];
  /** Pass a disk again to play a restart. */
  disk?: TestDisk;
  /** By default the test user is signed in, before the service exists. */
  signedIn?: boolean;
  providers?: Provider[];
}

/** The real decks service over `mockHttp`, and the list of the errors that it reports. */
export async function startDecks({
  cards,
  disk,
  signedIn = true,
  providers = [],
}: StartDecksOptions = {}) {
  const errors: unknown[] = [];
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideTestCore(disk),
      provideTestPlatform(),
      provideStoredCards(cards),
      { provide: ErrorHandler, useValue: { handleError: (error: unknown) => errors.push(error) } },
      providers,
    ],
  });
  await TestBed.inject(StorageService).ready();
  await (signedIn ? signIn() : TestBed.inject(AuthService).ready());
  return { decks: TestBed.inject(DecksService), errors };
}
