/*
 * Offers the choices for a new game and moves on to the counter as soon as a game exists. Starting
 * a game does not navigate by itself: `startGame` has the service create one, and the subscription
 * made in the constructor sees it arrive and navigates. The same path serves a game that was
 * stored earlier. `isStarting` is what tells the two cases apart.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { closeOutline, search, settingsOutline } from 'ionicons/icons';
import { first } from 'rxjs';
import { TemplateDetailComponent } from '#shell/frame';
import { NavFiltersComponent } from '#ui';
import { LifeCounterService } from '../game/life-counter-service';
import { dieIconOf } from '../life-counter-assets';
import { LifeCounterNavigation } from '../life-counter-navigation';
import { LifeCounterSettingsService } from '../settings/life-counter-settings-service';
import { getModesDescriptionBrief } from '../settings/mode-descriptions';

/** Asks for players and life. With a game stored it leads straight on to the counter. */
@Component({
  selector: 'app-life-counter-start',
  imports: [
    IonButton,
    IonButtons,
    IonIcon,
    IonToolbar,
    NavFiltersComponent,
    TemplateDetailComponent,
  ],
  templateUrl: './life-counter-start-page.html',
  styleUrls: ['../motion.css', './life-counter-start-page.css'],
  host: { class: 'narrow-tool' },
})
export class LifeCounterStartPage {
  protected readonly service = inject(LifeCounterService);
  protected readonly navigation = inject(LifeCounterNavigation);
  private readonly settings = inject(LifeCounterSettingsService);

  protected readonly counts = [1, 2, 3, 4, 5, 6].map((n) => ({ count: n, icon: dieIconOf(n) }));
  protected readonly lives = [20, 30, 40];
  protected readonly modes = this.service.modes;
  /**
   * Follows the `modes` signal, so the text is right again after a change in the settings menu.
   */
  protected readonly description = computed(() => getModesDescriptionBrief(this.modes()));
  protected readonly closeTools = this.navigation.getCloseToolsFn();

  /**
   * Decides what happens to this page in the history. After a start by the user it stays there, so
   * that going back leads here. When a game was already there or came from elsewhere, the counter
   * replaces it, since going back would just lead on again.
   */
  private isStarting = false;

  constructor() {
    addIcons({ closeOutline, search, settingsOutline });
    // Tracked only if no game is known yet. The subscription below takes the first game that is
    // not null and then ends; a stream that completes without one yields null, which leaves the
    // user here. `takeUntilDestroyed` without an argument needs the injection context of the
    // constructor.
    if (!this.service.game()) this.service.track('init', 'settings');
    // Another tab may start one while this page is open.
    this.service
      .loadGame$()
      .pipe(first(Boolean, null), takeUntilDestroyed())
      .subscribe(
        (game) => game && void this.navigation.toCounter({ replaceUrl: !this.isStarting }),
      );
  }

  protected startGame(): void {
    // Set before the service is called, because the new game may reach the subscription while
    // `startGame` is still running.
    this.isStarting = true;
    this.service.track('start-game', this.service.startGame());
  }

  protected showSettings(event: Event): void {
    // Null stands for no running game, so the settings service makes one up for its own checks.
    void this.settings.showLifeCounterActions(null, { event });
  }

  protected async dismiss(): Promise<void> {
    // The tools are closed before the navigation begins, hence the two separate waits.
    await this.closeTools();
    await this.navigation.close();
  }
}
