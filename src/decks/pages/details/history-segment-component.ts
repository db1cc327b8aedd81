import {
  Component,
  computed,
  inject,
  input,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import {
  DebouncedClickDirective,
  ElapsedPipe,
  hostElement,
  LoadingSpinnerComponent,
  NotificationBlockComponent,
  RequestFailedComponent,
  ScopedTimer,
  TitleCasePipe,
  TitleifyPipe,
} from '#ui';
import { DeckComparisonComponent } from './deck-comparison-component';
import { DeckHistory, type HistoryObstacle } from './deck-history';
import { CREATION_ID } from './deck-versions';

/** "current" shows what going back to an entry would change, "original" what the entry did. */
export type ComparisonStyle = 'current' | 'original';

/** Until the select has closed and the other comparison is drawn. */
const SCROLL_DELAY_MS = 500;

const OBSTACLES: Record<HistoryObstacle, string> = {
  unsent: 'This deck is not in sync yet.',
  reloading: 'The history is being reloaded.',
  behind: 'A newer version of this deck was saved elsewhere, and is not on this device yet.',
};

/** The saved versions of a deck. The open one shows its comparison. */
@Component({
  selector: 'app-history-segment',
  imports: [
    DebouncedClickDirective,
    DeckComparisonComponent,
    ElapsedPipe,
    IonButton,
    LoadingSpinnerComponent,
    NotificationBlockComponent,
    RequestFailedComponent,
    TitleCasePipe,
    TitleifyPipe,
  ],
  templateUrl: './history-segment-component.html',
  styleUrls: ['../side-page.css', './history-segment-component.css'],
})
export class HistorySegmentComponent implements OnChanges {
  readonly comparisonStyle = input.required<ComparisonStyle>();
  readonly hasSideboard = input(true);

  private readonly host = hostElement();
  private readonly timer = new ScopedTimer();
  protected readonly history = inject(DeckHistory);
  protected readonly creationId = CREATION_ID;
  protected readonly obstacle = computed(() => {
    const obstacle = this.history.obstacle();
    return obstacle && OBSTACLES[obstacle];
  });

  ngOnChanges({ comparisonStyle }: SimpleChanges): void {
    if (!comparisonStyle || comparisonStyle.firstChange) return;
    this.timer.start(SCROLL_DELAY_MS, () => this.scrollToActive());
  }

  /** The other comparison has another length, which can leave the open entry far off screen. */
  private scrollToActive(): void {
    const entry = this.host.querySelector('.entry[aria-expanded="true"]');
    entry?.scrollIntoView({ block: 'center' });
  }
}
