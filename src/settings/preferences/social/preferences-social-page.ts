/*
 * Shows the user's Discord account and takes up a callback that arrives in the query. The account
 * and its avatar are computed from the signed-in user, so they follow each change of it. The
 * invite address starts as the built-in one, or as null without one; a blank or failed reply falls
 * back to the built-in one. A callback goes from the route through `takeCallback` to the link
 * service, which asks the user and sends the request.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type ParamMap, Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { addIcons } from 'ionicons';
import { checkmarkCircle, logoDiscord, refresh, trashOutline } from 'ionicons/icons';
import { catchError, delay, exhaustMap, filter, map, of, startWith } from 'rxjs';
import { AppConstants, AuthService, UsersClient } from '#core';
import { BrowserService } from '#shell/services';
import { DebouncedClickDirective, NotificationBlockComponent } from '#ui';
import { PreferencesFrameComponent } from '../preferences-frame-component';
import { discordAvatarUrl } from './discord-avatar-url';
import { DISCORD_CALLBACK_PARAMS, readDiscordCallback } from './discord-callback';
import { DiscordLinkService } from './discord-link-service';

/** The user's Discord account. The community's bot sends users here to link theirs. */
@Component({
  selector: 'app-preferences-social',
  imports: [
    DebouncedClickDirective,
    IonButton,
    IonIcon,
    IonItem,
    IonLabel,
    NotificationBlockComponent,
    PreferencesFrameComponent,
  ],
  templateUrl: './preferences-social-page.html',
  styleUrls: ['../preferences-page.css', './preferences-social-page.css'],
})
export class PreferencesSocialPage {
  private readonly browser = inject(BrowserService);
  private readonly router = inject(Router);
  protected readonly links = inject(DiscordLinkService);

  protected readonly user = inject(AuthService).user;
  /**
   * Details without a `user_id` count as no link, so whatever reads this signal needn't check the
   * id again.
   */
  protected readonly discord = computed(() => {
    const details = this.user()?.social?.discord;
    return details?.user_id ? details : undefined;
  });
  protected readonly avatarURL = computed(() => {
    const details = this.discord();
    return details && discordAvatarUrl(AppConstants.DISCORD_AVATAR_URL, details);
  });
  /** Empty once it is known that neither the build nor the back end has one. */
  protected readonly inviteURL = toSignal(
    inject(UsersClient)
      .getDiscordInviteURL()
      .pipe(
        catchError(() => of('')),
        map((url) => url?.trim() || AppConstants.DISCORD_URL),
        startWith(AppConstants.DISCORD_URL || null),
      ),
  );

  constructor() {
    addIcons({ checkmarkCircle, logoDiscord, refresh, trashOutline });
    // Clearing the parameters makes the route emit again; the filter stops that emission, so there
    // is no loop. It tests presence, not content, so an incomplete callback is cleared from the
    // URL too. While one callback is being handled, `exhaustMap` drops others.
    inject(ActivatedRoute)
      .queryParamMap.pipe(
        filter((params) => DISCORD_CALLBACK_PARAMS.some((name) => params.has(name))),
        // Lets the navigation that brought the parameters end.
        delay(0),
        exhaustMap((params) => this.takeCallback(params)),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  protected joinServer(url: string): Promise<void> {
    return this.browser.open({ url });
  }

  /** Takes the parameters out of the URL first, so that a reload doesn't offer the link again. */
  private async takeCallback(params: ParamMap): Promise<void> {
    // In a merge, null removes a parameter, while those of other names stay.
    const queryParams = Object.fromEntries(DISCORD_CALLBACK_PARAMS.map((name) => [name, null]));
    await this.router.navigate([], { queryParams, queryParamsHandling: 'merge', replaceUrl: true });
    // `params` is the map from before the navigation, so it still holds the values just removed
    // from the URL.
    const callback = readDiscordCallback(params);
    if (callback) await this.links.saveDiscordDetails(callback);
  }
}
