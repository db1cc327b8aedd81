/*
 * Carries out what a user chooses to do with an article or a featured item, whether from a row or
 * from the article's menu. URLs to open meet in one private method, which picks the browser window
 * by preference. A report runs from a confirmation dialog through `ContentService.flag` to a
 * toast, and subscribers hear of it only if the request succeeded.
 */
import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { flag, logoBuffer, share, shareSocial } from 'ionicons/icons';
import { firstValueFrom, type Observable, Subject } from 'rxjs';
import { AppConstants, PlatformService, PreferencesService, TrackingService } from '#core';
import { BrowserService, SHARED_VIA, ShareService, SYSTEM_BROWSER } from '#shell/services';
import { ActionMenuService, html, PromptsService } from '#ui';
import { DomEvents } from '#util';
import type { Article } from '../content-records';
import { ContentService } from '../feed/content-service';
import { articleTexts } from './article-texts';
import { linkedDecks } from './linked-decks';

const REPORT = 'Report inappropriate content';

/** All that can be done with an article: open, play, share and report it, or show its menu. */
@Service()
export class ArticleActionsService {
  private readonly browser = inject(BrowserService);
  private readonly content = inject(ContentService);
  private readonly menus = inject(ActionMenuService);
  private readonly navigation = inject(NavController);
  private readonly platform = inject(PlatformService);
  private readonly preferences = inject(PreferencesService);
  private readonly prompts = inject(PromptsService);
  private readonly sharing = inject(ShareService);
  private readonly tracking = inject(TrackingService);
  /**
   * A plain `Subject` replays nothing, so a subscriber misses the reports accepted before it
   * subscribed.
   */
  private readonly reported = new Subject<Article>();

  constructor() {
    // Ionicons finds these by their kebab-case names, such as `logo-buffer` for `logoBuffer`. The
    // menu entries below use those names, so a new icon there must be registered here too.
    addIcons({ flag, logoBuffer, share, shareSocial });
  }

  /** Emits each article whose report the back end has accepted. */
  onArticleFlagged(): Observable<Article> {
    return this.reported.asObservable();
  }

  /** Opens an article or a featured item. */
  viewContentItem(
    item: { url: string; title?: string },
    { event }: { event?: Event } = {},
  ): Promise<void> {
    // The tap must not also trigger a click handler on an enclosing element. The event is
    // undefined when the caller has none to pass.
    DomEvents.stopPropagation(event);
    this.track('content-view', item.title || item.url);
    return this.open(item.url);
  }

  /** Opens the article, or with `play` its video if it has one. */
  viewArticle(
    article: Article,
    { event, play }: { event?: Event; play?: boolean } = {},
  ): Promise<void> {
    DomEvents.stopPropagation(event);
    this.track('article-view', labelOf(article));
    // Asking to play an article without a video opens the article itself. That is what happens for
    // a podcast that has only a page URL.
    return this.open((play && article.video?.url) || article.url);
  }

  async showArticleMenu(article: Article): Promise<void> {
    const { feed, links } = article;
    const icon = this.platform.is('ios') ? 'share' : 'share-social';
    await this.menus.show({
      header: articleTexts(article).title,
      cssClass: 'action-sheet-article-menu',
      track: (event) => this.track(event, labelOf(article)),
      showEvent: 'article-menu-show',
      cancel: { event: 'article-menu-cancel' },
      entries: [
        { text: REPORT, role: 'destructive', icon: 'flag', handler: () => this.flag(article) },
        {
          text: `Visit ${feed?.name}`,
          icon,
          when: feed?.siteurl,
          // Without a site URL `when` is falsy and the menu leaves this entry out.
          handler: () => this.open(feed?.siteurl),
        },
        ...linkedDecks(links, AppConstants.APP_DOMAIN).map(({ name, path }) => ({
          text: `View deck: ${name}`,
          icon: 'logo-buffer',
          // Decks open inside the app by their path, for example `/decks/boros-burn/1`, and not in
          // the browser.
          handler: () => this.navigation.navigateForward(path),
        })),
        { text: 'Share', icon, handler: () => this.share(article) },
      ],
    });
  }

  async share(article: Article): Promise<void> {
    this.track('share-social', labelOf(article));
    await this.sharing.share({
      title: articleTexts(article).title,
      text: SHARED_VIA,
      url: article.url,
      dialogTitle: 'Share article',
    });
  }

  /** Asks whether to report the article. Resolves when the dialog has closed. */
  async flag(article: Article): Promise<void> {
    const label = labelOf(article);
    // This stays plain text because the `html` tag below escapes it. A title such as "Hi <img
    // src=x" is therefore shown literally, and only the tags written in the template act as
    // markup.
    const quote = `>> "${articleTexts(article).title}"`;
    const question = 'Are you sure you wish to report this content as inappropriate?';
    // Tracked before the dialog opens, so prompts that end in "Cancel" count as well.
    this.track('report-prompt', label);
    // The handler for "Yes" doesn't return the promise of `report`, so the dialog closes without
    // waiting for the back end. When `flag` resolves, the request may still be under way.
    await this.prompts
      .promptChoice({
        header: REPORT,
        message: html`${quote}<br /><br /><b>${question}</b>`,
        buttons: [
          { text: 'Yes, report it', handler: () => void this.report(article) },
          { text: 'Cancel', role: 'cancel', handler: () => this.track('report-cancel', label) },
        ],
      })
      .catch(PromptsService.consumeCancel());
  }

  /**
   * Nobody awaits this method, so it has to deal with a failed request itself. Otherwise the error
   * would end as an unhandled rejection and the user would see nothing.
   */
  private async report(article: Article): Promise<void> {
    this.track('report-inappropriate', labelOf(article));
    try {
      // The store hides the article before the request is sent, so it stays hidden even if the
      // report fails.
      await this.content.flag(article);
    } catch (error) {
      console.error('Error flagging content', error);
      const message = 'Could not report content. Please check network connection and try again.';
      await this.prompts.notifyMessage({ message, color: 'danger' });
      return;
    }
    // Reached only after a successful request, since the failure branch returns. Subscribers are
    // told before the toast appears.
    this.reported.next(article);
    await this.prompts.notifyMessage({
      message: 'Thank you. This content has been reported to our moderation team.',
    });
  }

  private async open(url: string | undefined): Promise<void> {
    if (!url) return;
    // Takes the current preferences once per opening, so a changed setting applies from the next
    // article on.
    const { filters } = await firstValueFrom(this.preferences.getPreferences());
    const windowName = filters.content.articlesUseSystemBrowser ? SYSTEM_BROWSER : '_blank';
    await this.browser.open({ url, windowName });
  }

  /**
   * The tracking call isn't awaited, so it can't hold up the action that it records.
   */
  private track(event: string, label: string): void {
    void this.tracking.track(event, { category: 'content', label });
  }
}

/**
 * An empty channel name counts as missing, so the label falls back on the article's URL.
 */
function labelOf({ feed, url }: Article): string {
  return feed?.name || url;
}
