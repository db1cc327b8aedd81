/*
 * Shows the pairings of a round and turns taps into new scores without saving them. A tap reads
 * both sides from a local copy of the tournament, writes one or two changed counts to it, reports
 * each changed side, and finally emits the whole tournament. The copy starts over whenever the
 * input changes. Names and match points come from the input itself, so they move only once the
 * page hands in a new tournament.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input, linkedSignal, output } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { IonRippleEffect } from '@ionic/angular/ion-ripple-effect';
import { Subject } from 'rxjs';
import {
  getCurrentPlayerPairing,
  getCurrentStandings,
  setCurrentRoundWins,
  type Tournament,
  type TournamentPairing,
  type TournamentPairingSide,
} from '#tournaments/core';
import type { Nil } from '#util';

const GAMES_TO_WIN = 2;

/** The matches of one round. A tap on a score counts it up; saving is left to the page. */
@Component({
  selector: 'qv-tournament-pairings-list',
  imports: [IonRippleEffect, NgTemplateOutlet],
  templateUrl: './tournament-pairings-list-component.html',
  styleUrl: './tournament-pairings-list-component.css',
})
export class TournamentPairingsListComponent {
  readonly pairings = input<readonly TournamentPairing[] | Nil>();
  readonly tourney = input.required<Tournament>();
  readonly disabled = input(false, { transform: booleanAttribute });

  protected readonly clicks = new Subject<TournamentPairingSide>();
  protected readonly presses = new Subject<TournamentPairingSide>();
  readonly playerClicked = outputFromObservable(this.clicks);
  /** A long press, or the Delete key. */
  readonly playerPressed = outputFromObservable(this.presses);
  readonly scoreUpdated = output<TournamentPairingSide>();
  readonly tourneyUpdated = output<Tournament>();

  /** Runs ahead of the input, so that two taps between two drawings both count. */
  private readonly latest = linkedSignal(this.tourney);
  private readonly players = computed(() => this.tourney().participants);
  private readonly standings = computed(() => getCurrentStandings(this.tourney()));

  /**
   * An empty seat has null as its id; with null allowed in the key type it can be looked up like
   * any other and simply finds no name.
   */
  protected readonly names = computed(
    () => new Map<string | null, string>(this.players().map(({ id, name }) => [id, name])),
  );
  protected readonly matchPoints = computed(
    () => new Map(this.standings().map(({ id, score }) => [id, score])),
  );

  /**
   * Rates the score from one player's side. At 2:1 the leader gets "primary" and the other
   * "button"; 1:1 gives both "tertiary", but 0:0 stays "button". Having dropped out outranks any
   * score.
   */
  getColor(pairing: TournamentPairing | Nil, playerId: string | null): string {
    if (!pairing || (pairing.bye && !pairing.home.id)) return 'button';
    const { home, away } = pairing;
    // An id that is not the home player's counts as the away side, without a further check.
    const [own, other] = home.id === playerId ? [home, away] : [away, home];
    if (own.droppedOut) return 'danger';
    if (own.points > other.points) return 'primary';
    return own.points > 0 && own.points === other.points ? 'tertiary' : 'button';
  }

  handlePlayerClicked(side: TournamentPairingSide): void {
    this.clicks.next(side);
  }

  handlePlayerPressed(side: TournamentPairingSide): void {
    // Presses need a player and an enabled list, while clicks go out even for a viewer.
    if (!this.disabled() && side.id) this.presses.next(side);
  }

  /** Counts 0, 1, 2 and 0 again. An opponent at 2 goes down to 1, so that both never have 2. */
  incrementScore(
    side: TournamentPairingSide,
    opponent: TournamentPairingSide,
    event?: Event,
  ): void {
    // Comes before the check, so that a tap on a disabled score does not reach the elements around
    // it either.
    event?.stopPropagation();
    if (this.disabled()) return;
    // Both counts are taken before anything is written, since the first write may change the
    // opponent's.
    const [own, other] = [this.current(side).points, this.current(opponent).points];
    // Lowering the opponent first keeps 2:2 from arising in between: 1:2 goes to 1:1 and then 2:1.
    // From 0:2 a tap gives 1:2, and the opponent is left alone. A 2:2 that was handed in becomes
    // 0:1.
    if (other >= GAMES_TO_WIN && own >= 1) this.setWins(opponent, other - 1);
    this.setWins(side, own >= GAMES_TO_WIN || own < 0 ? 0 : own + 1);
    this.tourneyUpdated.emit(this.latest());
  }

  /**
   * A bye shows 2 whatever points are stored for it.
   */
  protected shownWins(pairing: TournamentPairing, side: TournamentPairingSide): number {
    return pairing.bye ? GAMES_TO_WIN : side.points;
  }

  private current(side: TournamentPairingSide): TournamentPairingSide {
    return getCurrentPlayerPairing(this.latest(), side.id) ?? side;
  }

  private setWins(side: TournamentPairingSide, wins: number): void {
    this.latest.update((tourney) => setCurrentRoundWins(tourney, side.id, wins));
    // The side is looked up again after the update, because the one passed in may still hold the
    // old points.
    this.scoreUpdated.emit(this.current(side));
  }
}
