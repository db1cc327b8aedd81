/*
 * Shows the menu or one of its panels over the seats, depending on the name that CounterOverlay
 * holds. The class adds what the template needs beyond the shared services: the dice, the focus
 * and the meaning of a tap. Clicks are handled on the host, so one handler sees those from the
 * background and from the panels alike. The dice's bounds and result are kept in
 * LifeCounterService, not here.
 */
import { afterRenderEffect, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  addOutline,
  chevronBackOutline,
  closeOutline,
  createOutline,
  helpOutline,
  listCircleOutline,
  reloadOutline,
  removeOutline,
  search,
  timeOutline,
} from 'ionicons/icons';
import { TournamentRoundTimerComponent } from '#tournaments/components/timer';
import { hostElement, TooltipDirective } from '#ui';
import { Numbers } from '#util';
import { LifeCounterService } from '../../game/life-counter-service';
import { dieIconOf } from '../../life-counter-assets';
import { LifeCounterNavigation } from '../../life-counter-navigation';
import { CounterOverlay } from '../state/counter-overlay';
import { GameControls } from '../state/game-controls';
import { MinimizeWindow } from '../state/minimize-window';
import { GameTimer } from '../timer/game-timer';
import { ShowGameTimerDirective } from '../timer/show-game-timer-directive';
import { HelpComponent } from './help-component';
import { HintDirective } from './hint-directive';
import { HistoryComponent } from './history-component';

/** The layer over the seats: the menu, and its timer, history, dice and help panels. */
@Component({
  selector: 'app-life-counter-overlay',
  imports: [
    HelpComponent,
    HintDirective,
    HistoryComponent,
    IonIcon,
    ShowGameTimerDirective,
    TooltipDirective,
    TournamentRoundTimerComponent,
  ],
  templateUrl: './overlay-component.html',
  styleUrls: ['../../motion.css', './overlay-component.css'],
  host: {
    tabindex: '-1',
    '[class.dismissing]': 'overlay.isDismissing()',
    '(click)': 'onClick($event)',
  },
})
export class OverlayComponent {
  protected readonly service = inject(LifeCounterService);
  protected readonly overlay = inject(CounterOverlay);
  protected readonly game = inject(GameControls);
  protected readonly timer = inject(GameTimer);
  protected readonly minimize = inject(MinimizeWindow);
  protected readonly navigation = inject(LifeCounterNavigation);

  protected readonly dieIcon = dieIconOf(3);
  /**
   * The const assertion narrows each key to "min" or "max", the two that setDice accepts.
   */
  protected readonly bounds = [
    { key: 'min', heading: 'MINIMUM', label: 'minimum' },
    { key: 'max', heading: 'MAXIMUM', label: 'maximum' },
  ] as const;

  constructor() {
    addIcons({
      addOutline,
      chevronBackOutline,
      closeOutline,
      createOutline,
      helpOutline,
      listCircleOutline,
      reloadOutline,
      removeOutline,
      search,
      timeOutline,
    });
    // The button that opened this view has gone or is inert, and took the focus along.
    const host = hostElement();
    // Runs after rendering, when the new view is in place. The host's tabindex of -1 lets a script
    // focus it without making it a tab stop.
    afterRenderEffect(() => {
      // Read only to make the effect depend on it. Without this line the focus would move once and
      // not again when the view changes.
      this.overlay.name();
      host.focus({ preventScroll: true });
    });
  }

  /**
   * Works as a switch: with a result on show it clears that, and only the next call rolls again.
   * Both calls are tracked as "roll-dice".
   */
  protected rollDice(): void {
    this.service.track('roll-dice');
    const { min, max, result } = this.service.dice();
    if (result !== null) this.service.clearDiceResult();
    else this.service.updateDice({ result: Numbers.getRandomIntInclusive(min, max) });
  }

  /**
   * Neither bound can go below 1: a value of 0 is stored as 1, and 20 stays 20. The other bound is
   * left as it is.
   */
  protected setDice(key: 'min' | 'max', value: number): void {
    this.service.updateDice({ [key]: Math.max(1, value) });
  }

  /** A tap inside a panel keeps it open, and one on the background goes back. */
  protected onClick(event: Event): void {
    // The path still knows a button that its own click has removed.
    const isIn = (selector: string) =>
      event.composedPath().some((node) => node instanceof Element && node.matches(selector));
    // Has to come first. A button inside a panel would also match the panel's test below, and its
    // own handler has already dealt with the click.
    if (isIn('button, header, footer')) return;
    // Displays the current view again under its own name, which leaves the panel open.
    if (isIn('.panel')) this.overlay.displayOverlay(this.overlay.name(), event);
    else this.overlay.dismissOverlay(event);
  }
}
