import { inject, Service } from '@angular/core';
import { filter, fromEvent, merge, takeUntil } from 'rxjs';
import { CacheService } from '#core';
import { isOnTopPage } from '#platform';
import { TaskQueue } from '#util';
import { TourControlService } from '../tour';
import type { TooltipDirective } from './tooltip-directive';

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

/** Shows each hint three times at most, and never again once the user has dismissed it. */
@Service()
export class HintsService {
  static readonly GROUP_KEY = 'HINTS_STATE';
  static readonly TTL = Number.MAX_SAFE_INTEGER;

  private readonly cache = inject(CacheService);
  private readonly tours = inject(TourControlService);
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
   * its element or its page is left, and withheld while its page reports a problem, whose remedy it
   * might cover. That is no dismissal, and a withheld hint is not counted.
   */
  showTooltip(id: string, tooltip: TooltipDirective, delay = 0): Promise<boolean> {
    const { host } = tooltip;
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
      )
        .pipe(takeUntil(tooltip.tooltipVisibilityChanged.pipe(filter((visible) => !visible))))
        .subscribe(() => tooltip.removeTooltip());
    };
    const isWithheld = () =>
      !isOnTopPage(host) ||
      this.tours.isTourInProgress ||
      !!host.closest('.ion-page')?.querySelector('[role=alert]:not(:empty)');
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
