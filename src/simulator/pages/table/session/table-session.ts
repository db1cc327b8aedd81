/*
 * Links a page's life on screen to its claim on the engine. `follow` notes the address and `enter`
 * marks the page visible; `open` runs once both are known, takes the claim and hands it to
 * `TableOpener`. Everything the page subscribes to hangs on that claim, so losing it to another
 * page, a new address, a sign-out or destruction cleans up in the same way.
 */
import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import type { Subscription } from 'rxjs';
import { AuthService } from '#core';
import {
  SimulationParticipantsService,
  SimulatorInteractionService,
  StartingHandReporter,
} from '#simulator/core';
import { Timer } from '#util';
import { TableTokens } from '../menus/table-tokens';
import { ZoneEffects } from '../play/zone-effects';
import { EngineClaim } from './engine-claim';
import { type TableAddress, TableError, TableOpener } from './table-opener';

/** Decides when a table page has the engine, and loads its game whenever it gets it. */
@Injectable()
export class TableSession {
  private readonly claims = inject(EngineClaim);
  private readonly opener = inject(TableOpener);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly interaction = inject(SimulatorInteractionService);
  private readonly startingHands = inject(StartingHandReporter);
  private readonly effects = inject(ZoneEffects);
  private readonly tokens = inject(TableTokens);
  private readonly auth = inject(AuthService);
  private claim?: Subscription;
  private address?: TableAddress;
  private isOnScreen = false;

  /** Whether the engine holds this page's game. */
  readonly isOpen = signal(false);
  readonly failure = signal<string | undefined>(undefined);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.claims.release(this.claim));
  }

  /** The router keeps the page when only its parameters change. */
  follow(address: TableAddress): void {
    if (this.address && this.address.id === address.id && this.address.code === address.code)
      return;
    this.address = address;
    // Also done off screen: the closed claim is what makes the next `enter` load the new address.
    this.claims.release(this.claim);
    if (this.isOnScreen) void this.open();
  }

  enter(): void {
    this.isOnScreen = true;
    // A page that kept its claim while hidden goes on with the running game. If another page took
    // the engine meanwhile, the claim is closed and the game is loaded again.
    if (!this.claim || this.claim.closed) void this.open();
  }

  /**
   * Keeps the claim, so the game stays in the engine until another page asks for it.
   */
  leave(): void {
    this.isOnScreen = false;
  }

  async open(): Promise<void> {
    if (!this.address) return;
    // The local constant matters: `this.claim` may already be a newer one when the load below
    // finishes, and each run must judge its own.
    const claim = (this.claim = this.claims.take());
    this.failure.set(undefined);
    // Added first, so that `isOpen` falls whoever ends the claim. `take` has already ended the one
    // before, so its teardown can't touch this run.
    claim.add(() => this.isOpen.set(false));
    claim.add(this.participants.spectating$.subscribe((is) => this.interaction.setLocked(is)));
    claim.add(this.startingHands.initBeforeGameActionsTracking());
    claim.add(this.effects.follow());
    claim.add(this.tokens.initTokens());
    // The saved games go with the user, so the one on screen could no longer be saved.
    claim.add(this.auth.deauthenticated$.subscribe(() => this.closeOnSignOut(claim)));
    try {
      await this.opener.open(this.address, claim);
      if (!claim.closed) this.isOpen.set(true);
    } catch (error) {
      // A load that was overtaken must not put its message over the newer one's.
      if (claim.closed) return;
      const isExpected = error instanceof TableError;
      this.failure.set(isExpected ? error.message : 'Something went wrong while dealing the game.');
      if (!isExpected) Timer.raise(error);
    }
  }

  private closeOnSignOut(claim: Subscription): void {
    // Released before the message is set: a load still under way then finds its claim closed and
    // leaves the message alone.
    this.claims.release(claim);
    this.failure.set('You have been signed out.');
  }
}
