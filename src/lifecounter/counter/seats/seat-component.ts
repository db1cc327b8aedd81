/*
 * Derives everything one seat shows from the player, the list of all players and the edge the seat
 * lies at. Changes do not happen here: the template hands them to the shared controls, and the
 * values come back through the inputs and signals. The edge reaches the styles as an attribute and
 * as an angle, which turns the figures towards the player.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  flashOutline,
  footstepsOutline,
  podium,
  skullOutline,
  thunderstormOutline,
} from 'ionicons/icons';
import { CardSymbolComponent } from '#cards/components';
import { ActivatedDirective, MonospacePipe } from '#ui';
import { IsdeadPipe, PlayerColorsPipe } from '../../game/pipes';
import type { LifeCounterPlayer } from '../../game/records';
import { COMMANDER_ICON, MONARCH_ICON } from '../../life-counter-assets';
import { PlayerDetails } from '../../players/player-details';
import { PlayerRemoval } from '../../players/player-removal';
import { ArmedAction } from '../state/armed-action';
import { ChangeGroup } from '../state/change-group';
import { SeatControls } from '../state/seat-controls';
import { type Edge, turnOf } from './seat-layout';

/**
 * Each name is also a key of the player's state, where the counters signal looks up the value.
 */
const COUNTERS = [
  { name: 'energy', label: 'Energy', icon: 'flash-outline' },
  { name: 'storm', label: 'Storm', icon: 'thunderstorm-outline' },
  { name: 'infect', label: 'Infect', icon: null },
] as const;

/** One player's field: two halves to tap, and above them the figures, turned to the player. */
@Component({
  selector: 'app-life-counter-seat',
  imports: [
    ActivatedDirective,
    CardSymbolComponent,
    IonIcon,
    IsdeadPipe,
    MonospacePipe,
    PlayerColorsPipe,
  ],
  templateUrl: './seat-component.html',
  styleUrls: ['../../motion.css', './seat-component.css'],
  host: {
    role: 'group',
    '[attr.aria-label]': 'name()',
    '[attr.data-edge]': 'edge()',
    '[style.--turn.deg]': 'turn()',
  },
})
export class SeatComponent {
  readonly player = input.required<LifeCounterPlayer>();
  /** All players of the game, in seat order. */
  readonly players = input.required<readonly LifeCounterPlayer[]>();
  readonly edge = input.required<Edge>();
  readonly addingHalf = input.required<Edge>();
  readonly showsCommander = input(false);

  protected readonly controls = inject(SeatControls);
  protected readonly changes = inject(ChangeGroup);
  protected readonly removal = inject(PlayerRemoval);
  private readonly details = inject(PlayerDetails);
  /**
   * One signal for the whole table, as the seats share the page's ArmedAction. Each seat compares
   * the player's id with its own to see whether it is meant.
   */
  private readonly action = inject(ArmedAction).current;

  protected readonly icons = { commander: COMMANDER_ICON, monarch: MONARCH_ICON };
  /**
   * Looks the player up by identity, so player must be the very object that is in players. The
   * first one becomes "Player 1", and a copy would not be found and give "Player 0".
   */
  protected readonly name = computed(() => `Player ${this.players().indexOf(this.player()) + 1}`);
  protected readonly turn = computed(() => turnOf(this.edge()));
  protected readonly total = computed(() => this.changes.totalOf(this.player()));
  /** The action that is armed for this player. */
  protected readonly armed = computed(() =>
    this.action()?.player.id === this.player().id ? this.action()?.action : undefined,
  );
  /**
   * True at every seat while a pass is armed, whereas armed has a value only at the seat of its
   * player.
   */
  protected readonly isPassing = computed(() => !!this.action()?.action.startsWith('pass'));
  /**
   * A counter at zero takes no room. The test is for inequality, so a negative value would still
   * show.
   */
  protected readonly counters = computed(() =>
    COUNTERS.filter(({ name }) => this.player().state[name] !== 0),
  );
  /**
   * The seat number is attached before the filter, so it keeps pointing at the right player when
   * others drop out. With damage of [0, 5, 3] and the player in seat 1 removed, one entry remains:
   * seat 2 with 3 taken. A seat without an entry counts as 0.
   */
  protected readonly damage = computed(() =>
    this.players()
      .map((source, seat) => ({ source, seat, taken: this.player().state.commanderDmg[seat] ?? 0 }))
      .filter(({ source, taken }) => taken > 0 && !source.removed),
  );

  constructor() {
    addIcons({ flashOutline, footstepsOutline, podium, skullOutline, thunderstormOutline });
  }

  /**
   * Without activeCmd the details open with no particular command chosen by the seat.
   */
  protected showDetails(event: Event, activeCmd?: number): void {
    void this.details.detailsModal(this.player(), event, activeCmd);
  }
}
