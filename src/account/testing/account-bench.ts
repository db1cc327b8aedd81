import { Component, ErrorHandler, type Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router, type Routes } from '@angular/router';
import { AuthService, IDENTITY_LOADER } from '#core';
import { forgetUserAfterTest, provideTestCore, provideTestPlatform } from '#core/testing';
import { ModalFactory } from '#platform';
import { TestIdentity } from '#platform/testing';
import { FakeOverlays } from '#ui/testing';

@Component({ template: '' })
export class BlankPage {}

interface BenchOptions {
  routes?: Routes;
  providers?: Provider[];
  /** False simulates a build without an identity service. */
  social?: boolean;
}

/** Lets promises and short timers run. */
export const settle = (ms = 1) => vi.advanceTimersByTimeAsync(ms);

/** The real sign-in services on a fake clock, with test versions of all that is outside. */
export async function accountBench({ routes = [], providers, social = true }: BenchOptions = {}) {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  forgetUserAfterTest();
  // Requests that are made to fail are logged.
  const log = vi.spyOn(console, 'error').mockReturnValue();
  onTestFinished(() => log.mockRestore());
  const [overlays, identity] = [new FakeOverlays(), new TestIdentity()];
  const errors: unknown[] = [];
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      provideTestPlatform(),
      provideRouter([...routes, { path: '**', component: BlankPage }]),
      overlays.provider,
      { provide: ModalFactory, useValue: {} },
      { provide: IDENTITY_LOADER, useValue: social ? async () => identity : null },
      { provide: ErrorHandler, useValue: { handleError: (error: unknown) => errors.push(error) } },
      providers ?? [],
    ],
  });
  const auth = TestBed.inject(AuthService);
  await settle();
  return { auth, errors, identity, overlays, router: TestBed.inject(Router) };
}
