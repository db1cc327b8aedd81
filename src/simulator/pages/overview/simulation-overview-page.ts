/*
 * Lists the stored simulations in a master-detail page and hands what the user does with them to
 * the invites and navigation services. The stored list, the chosen segment and the signed-in user
 * feed one computed signal that yields the rows. A `join` query parameter opens the join page
 * after a short delay, unless the page was left in the meantime; the Ionic enter and leave hooks
 * keep the flag that decides this. Deleting and leaving a table share one confirmation step.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  addOutline,
  copyOutline,
  gameController,
  logoBuffer,
  peopleCircleOutline,
  personAddOutline,
  playOutline,
  shuffleOutline,
  trash,
  trophyOutline,
} from 'ionicons/icons';
import { combineLatest, delay, filter, map } from 'rxjs';
import { ACCESS_ACTIONS, AccessService, AuthService, UserQuery } from '#core';
import { NamedOutletService, PortalContentComponent } from '#navigation';
import { signalOf } from '#platform';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  ToolButtonsComponent,
} from '#shell/frame';
import {
  isHosted,
  isHostedBy,
  isParticipant,
  type Simulation,
  SimulationInvitesService,
  SimulationService,
} from '#simulator/core';
import {
  type ActionMenuEntry,
  ActionMenuService,
  DebouncedClickDirective,
  mediaSignal,
  NotificationBlockComponent,
  PromptsService,
  rowHeightOf,
  ScopedTimer,
  SegmentBarComponent,
  SegmentManagerService,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { SimulationNavigation } from '../simulation-navigation';
import { listedSimulations, RECENT, SHARED, titleOf } from './listed-simulations';
import { SimulationRowComponent } from './simulation-row-component';
import { SimulationStarter } from './simulation-starter';

const RULES = ACCESS_ACTIONS.decks.SIMULATE;
const JOIN_DELAY_MS = 500;
const PURGE_DELAY_MS = 1000;

/** "Playtest": the tables on this device, and the ways to a new one. */
@Component({
  selector: 'app-simulation-overview',
  imports: [
    DebouncedClickDirective,
    IonButton,
    IonIcon,
    MasterDetailComponent,
    NavHeaderComponent,
    NotificationBlockComponent,
    PortalContentComponent,
    SegmentBarComponent,
    SimulationRowComponent,
    ToolButtonsComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  providers: [SegmentManagerService],
  templateUrl: './simulation-overview-page.html',
  styleUrl: './simulation-overview-page.css',
})
export class SimulationOverviewPage extends MasterDetailPage {
  private readonly access = inject(AccessService);
  private readonly auth = inject(AuthService);
  private readonly invites = inject(SimulationInvitesService);
  private readonly menus = inject(ActionMenuService);
  private readonly navigation = inject(SimulationNavigation);
  private readonly outlets = inject(NamedOutletService);
  private readonly prompts = inject(PromptsService);
  private readonly simulations = inject(SimulationService);
  private readonly stored = signalOf(this.simulations.query.selectAll());
  /**
   * Ionic can keep a page instance alive after it is left, so its subscriptions may still run
   * while another page is in view. This flag tells them so, which destruction alone would not.
   */
  private hasLeft = false;

  protected readonly starter = inject(SimulationStarter);
  protected readonly segments = inject(SegmentManagerService);
  protected readonly segment = signalOf(this.segments.current$);
  protected readonly allowedSegments = signalOf(this.segments.values$);
  /**
   * Stays undefined until both permission checks have emitted, because `combineLatest` waits for
   * each source and no initial value is given.
   */
  protected readonly can = toSignal(
    combineLatest({ join: this.access.can$(RULES.JOIN), link: this.access.can$(RULES.LINK) }),
  );
  protected readonly cached = toSignal(inject(UserQuery).selectImageCacheEnabled('playtest'), {
    initialValue: false,
  });
  /**
   * With 14 own tables, 3 of them hosted, the recent segment shows the 10 last played, while the
   * shared segment shows all 3 hosted ones, even those that are too old for the first 10.
   */
  protected readonly visible = computed(() =>
    listedSimulations(this.stored(), this.segment(), this.auth.user()?.id),
  );
  protected readonly showsLabels = mediaSignal('>=sm');
  protected readonly rowHeight = rowHeightOf(85);
  /**
   * Identifies a row by the simulation's id, so a new object with the same id still counts as the
   * same row.
   */
  protected readonly trackById = (_: number, { id }: Simulation) => id;

  constructor() {
    super();
    addIcons({
      addOutline,
      copyOutline,
      gameController,
      logoBuffer,
      peopleCircleOutline,
      personAddOutline,
      playOutline,
      shuffleOutline,
      trash,
      trophyOutline,
    });
    // Runs again whenever the permission changes, so the shared segment can come and go while the
    // page is open.
    this.access
      .can$(RULES.STREAM)
      .pipe(takeUntilDestroyed())
      .subscribe((canHost) => this.segments.allow(canHost ? [RECENT, SHARED] : [RECENT]));
    // The delay stands before the filter on purpose: `hasLeft` is read when the delay ends, not
    // when the parameter arrives. With the two swapped, a page left after 200 ms would still open
    // the join page at 500 ms. A missing parameter becomes an empty string and is dropped with the
    // blank ones.
    inject(ActivatedRoute)
      .queryParamMap.pipe(
        map((query) => query.get('join') ?? ''),
        delay(JOIN_DELAY_MS),
        filter((code) => !!code.trim() && !this.hasLeft),
        takeUntilDestroyed(),
      )
      .subscribe((code) => void this.navigation.openJoinPage(code));
    // Started once for each page instance, not on each entry, and its result is not awaited.
    new ScopedTimer().start(PURGE_DELAY_MS, () => void this.simulations.purgeLRU());
  }

  /**
   * Runs on each entry, so the list is also reloaded when the user comes back from a table. The
   * load waits for `ready()`, and a failure of either step is swallowed.
   */
  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    // Offline, the stored tables serve.
    this.auth
      .ready()
      .then(() => this.simulations.loadUserSimulations())
      .catch(() => undefined);
  }

  /**
   * The same instance may be shown again, and without this reset it would ignore every later
   * `join` parameter.
   */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.hasLeft = false;
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    this.hasLeft = true;
    if (this.outlets.isActive()) void this.outlets.close();
  }

  protected resumeSimulation(simulation: Simulation): Promise<void> {
    return this.navigation.openSimulation(simulation);
  }

  protected copyCode(code: string): Promise<void> {
    return this.invites.copyInviteCode(code);
  }

  /**
   * Opens the menu of one table; callers may put their own `buttons` first. The title falls back
   * with `||`, because a table without participants gives an empty string and not null.
   */
  protected async showActionsMenu(
    simulation: Simulation,
    { header, buttons = [] }: { header?: string; buttons?: ActionMenuEntry[] } = {},
  ): Promise<void> {
    const userId = this.auth.getUserId();
    const isHost = isHostedBy(userId, simulation);
    // A table that is not hosted counts as own whoever is signed in. So the host and the holder of
    // a local table can delete it, while a participant in someone else's table can only leave it;
    // the two entries exclude each other.
    const isOwn = isHost || !isHosted(simulation);
    await this.menus.show({
      header: header ?? (titleOf(simulation) || 'Actions'),
      entries: [
        ...buttons,
        {
          when: isOwn,
          text: 'Delete',
          icon: 'trash',
          role: 'destructive',
          handler: () => this.flee(() => this.invites.removeSimulation(simulation)),
        },
        {
          when: !isOwn && isParticipant(userId, simulation),
          text: 'Leave simulation',
          icon: 'trash',
          handler: () => this.flee(() => this.invites.leaveSimulation(simulation)),
        },
        {
          when: isHost && this.access.can(RULES.LINK),
          text: 'Copy invite code',
          icon: 'copy-outline',
          handler: () => this.copyCode(simulation.code ?? ''),
        },
        { text: 'Resume', icon: 'play-outline', handler: () => this.resumeSimulation(simulation) },
      ],
    });
  }

  /**
   * Takes a function, so that nothing is removed before the user agrees. A cancelled prompt
   * rejects, which ends the method before `leave` is called.
   */
  private async flee(leave: () => Promise<void>): Promise<void> {
    await this.prompts.verifyProceed({
      header: 'Are you sure?',
      subHeader: 'You will flee this battlefield.',
    });
    const message = 'Could not reach the shared simulation. Please check your network connection.';
    // Covers only `leave`, so a cancelled prompt does not show the network message.
    await leave().catch(() => this.prompts.notifyMessage({ message }));
  }
}

/**
 * The lazy `simulate` route reads this export by name, so the two must be renamed together.
 */
export const SimulationOverviewPageModule: Routes = [
  { path: '', component: SimulationOverviewPage },
];
