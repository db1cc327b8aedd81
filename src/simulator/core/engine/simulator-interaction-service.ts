import { inject, Service } from '@angular/core';
import { BehaviorSubject, combineLatest, distinctUntilChanged, map } from 'rxjs';
import { type Nil, shareDistinct } from '#util';
import { OPS } from '../records';
import { SimulatorService } from './simulator-service';

type Engine = SimulatorService | Nil;

/** What the player may do on the table at the moment. */
@Service()
export class SimulatorInteractionService {
  private readonly simulator = inject(SimulatorService);
  private readonly dragEnabled = new BehaviorSubject(true);
  private readonly handbarActive = new BehaviorSubject(true);
  private readonly locked = new BehaviorSubject(false);

  readonly locked$ = this.locked.pipe(distinctUntilChanged());
  readonly dragEnabled$ = this.dragEnabled.pipe(distinctUntilChanged());
  readonly handbarActive$ = combineLatest([this.handbarActive, this.simulator.view$]).pipe(
    map(() => this.isHandbarActive(this.simulator)),
    distinctUntilChanged(),
  );
  readonly state$ = combineLatest({
    dragEnabled: this.dragEnabled$,
    handbarActive: this.handbarActive$,
    locked: this.locked$,
  }).pipe(shareDistinct());

  setDragEnabled(enabled: boolean): void {
    this.dragEnabled.next(enabled);
  }

  isDragEnabled(): boolean {
    return this.dragEnabled.value;
  }

  setHandbarActive(active: boolean): void {
    this.handbarActive.next(active);
  }

  /** The hand bar never shows while the hand is the view. */
  isHandbarActive(simulator: Engine): boolean {
    return !!simulator && simulator.view !== 'hand' && this.handbarActive.value;
  }

  toggleHandbar(simulator: Engine): void {
    this.setHandbarActive(!this.isHandbarActive(simulator));
  }

  setLocked(locked: boolean): void {
    this.locked.next(locked);
  }

  /** Opens a board that the user controls for play, or locks one that is another's. */
  setPlayable(playable: boolean): void {
    this.setLocked(!playable);
    this.setDragEnabled(playable);
  }

  isUnlocked(simulator: Engine): boolean {
    return !!simulator && !this.locked.value;
  }

  /** The keep of the opening hand can't be taken back. */
  canUndo(simulator: Engine): boolean {
    if (!simulator || !this.isUnlocked(simulator)) return false;
    return simulator.depth > 1 && simulator.lastOperationGroup !== OPS.MULLIGAN_KEEP;
  }

  canRedo(simulator: Engine): boolean {
    return this.isUnlocked(simulator) && !!simulator?.redoDepth;
  }

  teardown(): void {
    this.setPlayable(true);
    this.setHandbarActive(true);
  }
}
