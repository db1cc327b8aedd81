/*
 * Shows the game log beside the table and offers the invite code of the open simulation. The log
 * is derived from signals: the participants' lines are merged newest first, and with nobody seated
 * the simulator's own log takes their place. The reader's id decides which lines appear in full,
 * and a player id at the end of a merged line is turned into a name last. The segments on offer
 * follow a stream of the participants service, through a manager that belongs to this page alone.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import type { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { signalOf } from '#platform';
import { TemplateDetailComponent } from '#shell/frame';
import {
  SimulationInvitesService,
  SimulationParticipantsService,
  SimulatorService,
} from '#simulator/core';
import {
  DebouncedClickDirective,
  EmptyStateComponent,
  SegmentBarComponent,
  SegmentManagerService,
} from '#ui';
import { inFull, type MergedEntry, mergeGamelogs, namePlayer } from './merge-gamelogs';

/** The side page of the table: the log of all participants, and the invite code. */
@Component({
  selector: 'app-simulator-tools',
  imports: [
    DebouncedClickDirective,
    EmptyStateComponent,
    IonButton,
    SegmentBarComponent,
    TemplateDetailComponent,
  ],
  providers: [SegmentManagerService],
  template: `
    <qv-template-detail name="Simulator">
      @if (simulation()?.code; as code) {
        <ion-button
          slot="mobile-header"
          size="small"
          fill="solid"
          color="warning"
          (debouncedClick)="copyCode(code)"
        >
          Copy invite code
        </ion-button>
      }
      <qv-segment-bar
        slot="segments"
        marked="gamelog"
        [segments]="allowedSegments()"
        [value]="segment()"
        [alert]="ownLog().length > 0"
        (chosen)="segments.set($event)"
      />
      <div slot="content">
        @if (segment() === 'gamelog') {
          <ul tabindex="0" aria-label="Game log">
            @for (line of gamelog(); track gamelog().length - $index) {
              <li>
                @if (line.partId) {
                  <b>{{ participants.getParticipantName(line.partId) }}: </b>
                }
                {{ line.message }}
              </li>
            }
          </ul>
        } @else if (!allowedSegments().length) {
          <qv-empty-state
            icon="search-outline"
            heading="No table is open."
            text="Start or join a game to see its log here."
          />
        }
      </div>
    </qv-template-detail>
  `,
  styles: `
    ul {
      margin: 0;
      padding: var(--q-3) var(--q-4) var(--q-6) var(--q-8);
      color: var(--q-text-2);
      font-size: var(--q-type-body);
      overflow-wrap: anywhere;
      user-select: text;
    }
    li {
      padding-block: var(--q-1);
    }
    b {
      color: var(--q-text);
      font-weight: var(--q-weight-strong);
    }
  `,
})
export class SimulatorToolsPage {
  private readonly invites = inject(SimulationInvitesService);

  protected readonly participants = inject(SimulationParticipantsService);
  protected readonly segments = inject(SegmentManagerService);
  /**
   * Field initialisers run from top to bottom, so the services must stay above the signals that
   * read from them.
   */
  protected readonly segment = signalOf(this.segments.current$);
  protected readonly allowedSegments = signalOf(this.segments.values$);
  protected readonly simulation = signalOf(this.participants.openSimulation$);
  protected readonly ownLog = signalOf(inject(SimulatorService).gamelog$);
  private readonly actingId = toSignal(this.participants.actingParticipantId$);
  /**
   * Newest first is also what the template's track expression counts on. It numbers lines from the
   * end: of three lines the top one has key 3, and when a fourth arrives above it, that one gets 4
   * while the old line keeps 3 and its element.
   */
  protected readonly gamelog = computed((): readonly MergedEntry[] => {
    const seated = this.simulation()?.participants ?? [];
    // The own log hides nothing from its reader, so each line is shown in full. The map() also
    // makes the new array that reverse() needs, as it would otherwise turn around the service's
    // log in place.
    if (!seated.length) return this.ownLog().map(inFull).reverse();
    // Several decks of one player take turns on the screen; among several players each has a seat.
    const isShared = this.participants.isMultiUser();
    // Among several users the reader stays the same person. On a shared screen it is the acting
    // participant, so the full lines change hands when another deck acts. An id that matches no
    // participant leaves every line in its short form.
    const readerId = isShared ? this.participants.getCurrentUserId() : this.actingId();
    return mergeGamelogs(seated, readerId).map((line) => namePlayer(line, this.nameOf));
  });

  constructor() {
    // Passes null in the place of "chat" for a lone participant, which keeps the order of the
    // rest. The subscription is made in the constructor because takeUntilDestroyed() needs an
    // injection context when it gets no argument.
    this.participants.isMultiParticipant$
      .pipe(takeUntilDestroyed())
      .subscribe((isShared) =>
        this.segments.allow([isShared ? 'chat' : null, 'gamelog', 'actions']),
      );
  }

  /**
   * An arrow function, since it is handed over as a bare callback and would lose `this` as a
   * method. It may stand below the computed log that uses it, because a computed first runs when
   * it is read.
   */
  private readonly nameOf = (id: string): string => {
    const player = this.participants.getParticipantById(id);
    return player ? this.participants.getParticipantName(player.id) : 'a player who has left';
  };

  protected copyCode(code: string): Promise<void> {
    return this.invites.copyInviteCode(code);
  }
}

export const SimulatorToolsPageModule: Routes = [{ path: '', component: SimulatorToolsPage }];
