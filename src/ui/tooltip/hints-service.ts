import { inject, Service } from '@angular/core';
import { filter, fromEvent, merge, Observable, takeUntil } from 'rxjs';
import { CacheService } from '#core';
import { isOnTopPage } from '#platform';
import { TaskQueue } from '#util';
import { TourControlService } from '../tour';
import type { TooltipDirective } from './tooltip-directive';
import { TooltipManagerService } from './tooltip-manager-service';

export interface HintState {
  id: string;
  shownTimes: number;
  enabled: boolean;
}

const MAX_SHOWN_TIMES = 3;
/** Ionic's events for an overlay or a side menu that begins to open. */
const OPENINGS = [
  ...['ActionSheet', 'Alert', 'Modal', 'Popover'].map((kind) => `ion${kind}WillPresent`),
  'ionWillOpen',
];

const hasProblem = (page: Element | null) => !!page?.querySelector('[role=alert]:not(:empty)');

/** Emits when a page begins to report a problem, such as cards that could not be loaded. */
function problemsOn(page: Element | null): Observable<void> {
  return new Observable((subscriber) => {
    const observer = new MutationObserver(() => hasProblem(page) && subscriber.next());
    if (page) observer.observe(page, { childList: true, subtree: true });
    return () => observer.disconnect();
  });
}

/** Shows each hint three times at most, and never again once the user has dismissed it. */
@Service()
export class HintsService {
  static readonly GROUP_KEY = 'HINTS_STATE';
  static readonly TTL = Number.MAX_SAFE_INTEGER;

  private readonly cache = inject(CacheService);
  private readonly tours = inject(TourControlService);
  private readonly tooltips = inject(TooltipManagerService);
  private readonly hints = new WeakSet<TooltipDirective>();
  private readonly queue = new TaskQueue();

  /** Runs `display` after the delay, if the hint is still due then. Says whether it was. */
  async show(
    id: string,
    display: () => unknown,
    delay = 0,
    isWithheld = () => false,
  ): Promise<boolean> {
    const counted = (state: HintState) => {
      const next = { ...state, shownTimes: state.shownTimes + 1 };
      return this.canShow(next) ? next : undefined;
    };
    if (!counted(await this.get(id))) return false;
    await new Promise((resolve) => setTimeout(resolve, delay));

    return this.change(id, (state) => {
      const next = isWithheld() ? undefined : counted(state);
      try {
        if (next) display();
      } catch (error) {
        console.error('Could not show hint', id, error);
      }
      return next;
    });
  }

  /**
   * Shows a tooltip as a hint. It is withheld, or removed, while a modal, sheet, menu or tour covers
   * its element, its page is left, or its page reports a problem, since it might cover the remedy.
   * It is also withheld while a tooltip stands that the user opened, which it would put away.
   * That is no dismissal, and a withheld hint is not counted.
   */
  showTooltip(id: string, tooltip: TooltipDirective, delay = 0): Promise<boolean> {
    const { host } = tooltip;
    // Nobody asked for the hint, so the press that removes it must do what it was meant for.
    tooltip.tooltipClickOutside = true;
    this.hints.add(tooltip);
    const page = host.closest('.ion-page');
    const display = () => {
      if (!tooltip.trigger()) return;
      const holdsHost = ({ target }: Event) => (target as Node).contains(host);
      const openings$ = merge(...OPENINGS.map((name) => fromEvent(document, name)));
      // Ionic keeps a page that was left, and its events for that don't bubble.
      const leavings$ = fromEvent(document, 'ionViewWillLeave', { capture: true });
      merge(
        openings$.pipe(filter((event) => !holdsHost(event))),
        leavings$.pipe(filter(holdsHost)),
        this.tours.startTour$,
        problemsOn(page),
      )
        .pipe(takeUntil(tooltip.tooltipVisibilityChanged.pipe(filter((visible) => !visible))))
        .subscribe(() => tooltip.removeTooltip());
    };
    const isWithheld = () =>
      !isOnTopPage(host) ||
      this.tours.isTourInProgress ||
      hasProblem(page) ||
      this.tooltips.activeTooltips.some((other) => !this.hints.has(other));
    return this.show(id, display, delay, isWithheld);
  }

  async dismiss(id: string): Promise<void> {
    await this.change(id, (state) => ({ ...state, enabled: false }));
  }

  async reset(id: string): Promise<void> {
    await this.change(id, ({ enabled, shownTimes }) =>
      !enabled || shownTimes > 0 ? { id, shownTimes: 0, enabled: true } : undefined,
    );
  }

  /** Judges a state in which the coming display has been counted. */
  canShow({ enabled, shownTimes }: HintState): boolean {
    return enabled && shownTimes >= 1 && shownTimes <= MAX_SHOWN_TIMES;
  }

  async get(id: string): Promise<HintState> {
    const stored = await this.cache.getItem<HintState | null>(`hint_${id}`).catch(() => null);
    return stored ?? { id, shownTimes: 0, enabled: true };
  }

  save(state: HintState): Promise<void> {
    const options = { groupKey: HintsService.GROUP_KEY, ttl: HintsService.TTL };
    return this.cache.saveItem(`hint_${state.id}`, state, options);
  }

  /** Queues changes of a hint's state, so that counting a hint cannot undo its dismissal. */
  private change(id: string, next: (state: HintState) => HintState | undefined): Promise<boolean> {
    return this.queue.run(async () => {
      const state = next(await this.get(id));
      if (state) await this.save(state);
      return !!state;
    });
  }
}
