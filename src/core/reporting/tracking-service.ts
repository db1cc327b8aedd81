/*
 * Turns router navigations, changes of the signed-in user and explicit calls into commands for the
 * analytics tag. Explicit events first await a single shared load of the script, which itself
 * waits for the remembered user. Events, page views and user changes then pass through one delayed
 * sender that checks, before and after its wait, that the tag is loaded and the user is no admin.
 * A sign-out resets the tag without that delay. When tracking is off, nothing is subscribed to and
 * no script is requested.
 */
import { DOCUMENT, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { debounceTime, distinctUntilChanged, filter, map } from 'rxjs';
import { ANALYTICS_TAG } from '#platform';
import { Numbers, Timer } from '#util';
import { AuthService } from '../auth';
import { Environment } from '../config';
import { ScriptLoaderService } from '../runtime';

export interface TrackOptions {
  category?: string;
  label?: unknown;
  segment?: unknown;
  /** Accepted, but not sent. */
  value?: unknown;
  /**
   * Not sent either: track() picks out the category, label and segment alone.
   */
  page?: unknown;
}

/**
 * Changes of the user that follow each other within this time lead to one command, for the last of
 * them.
 */
const USER_SETTLE_MS = 1000;

/** Sends page views and events to the analytics tag: in releases only, and never for admins. */
@Service()
export class TrackingService {
  private readonly auth = inject(AuthService);
  private readonly scripts = inject(ScriptLoaderService);
  private readonly tag = inject(ANALYTICS_TAG);
  private readonly document = inject(DOCUMENT);
  /**
   * Read once at construction, so a later change of the environment has no effect on this
   * instance.
   */
  private readonly enabled = Environment.production && !!Environment.ANALYTICS_ID;
  private started?: Promise<void>;
  private loaded = false;
  /** Gives a page that has just opened the time to set its title. */
  private delay = 300;

  constructor() {
    if (!this.enabled) return;
    // Still inside the constructor, as inject() and takeUntilDestroyed() without an argument both
    // need the injection context.
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationEnd),
        map(({ urlAfterRedirects }) => urlAfterRedirects),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((url) => void this.sendPageView(url));
    // Without a user the id goes out as undefined.
    this.auth.rawAuthenticatedUser$
      .pipe(debounceTime(USER_SETTLE_MS), takeUntilDestroyed())
      .subscribe((user) => void this.sendLater(() => this.tag.command('set', 'user_id', user?.id)));
    this.auth.deauthenticated$.pipe(takeUntilDestroyed()).subscribe(() => void this.reset());
  }

  init(): Promise<void> {
    // The promise is kept, not its result, so overlapping callers share one load of the script.
    return (this.started ??= this.loadTag());
  }

  ready(): Promise<void> {
    return this.init();
  }

  /** Records an analytics event. It never rejects, and needn't be awaited. */
  async track(name: string, { category, label, segment }: TrackOptions = {}): Promise<void> {
    // Starts the tag if nobody has yet. Without this wait, sendLater() would find the tag not
    // loaded and drop the event.
    await this.ready();
    const details = { event_category: category, event_label: label, event_segment: segment };
    await this.sendLater(() => this.tag.command('event', name, details));
  }

  /**
   * Worked out anew on each call, because the role can change while the page stays open.
   */
  isActive(): boolean {
    return this.loaded && !this.auth.is('admin');
  }

  setDelay(milliseconds: unknown): void {
    // The present delay is the fallback. Sends that are already waiting keep the delay they began
    // with.
    this.delay = Numbers.ensureInteger(milliseconds, this.delay);
  }

  async getUserIdConfig(): Promise<{ user_id?: string }> {
    await this.auth.ready();
    const user_id = this.auth.getUserId();
    // An empty object, so that spreading it into a page view adds no user_id key at all.
    return user_id ? { user_id } : {};
  }

  async reset(): Promise<void> {
    await this.ready();
    // Asks only whether the tag is loaded, not isActive(), so the role plays no part in a reset.
    if (this.loaded) this.tag.reset();
  }

  private async loadTag(): Promise<void> {
    if (!this.enabled) return;
    const { ANALYTICS_SCRIPT_URL, ANALYTICS_ID } = Environment;
    const url = `${ANALYTICS_SCRIPT_URL}?id=${encodeURIComponent(ANALYTICS_ID)}`;
    // Until the remembered user is back, an administrator would pass for a visitor.
    await this.auth.ready().catch(() => undefined);
    this.loaded = await this.scripts.loadScripts(url, { async: false });
    // Follows in the same step as setting the flag, so no other command of this service can get in
    // ahead of it.
    if (this.loaded) this.tag.command('js', new Date());
  }

  private sendPageView(page_path: string): Promise<void> {
    // The path is fixed when the navigation ends, but the title is read after the delay, when the
    // new page has had time to set it.
    return this.sendLater(async () => {
      const view = {
        page_title: this.document.title,
        page_path,
        ...(await this.getUserIdConfig()),
      };
      this.tag.command('config', Environment.ANALYTICS_ID, view);
    });
  }

  private async sendLater(send: () => unknown): Promise<void> {
    // Checked twice, as an admin may sign in during the wait. What fails the first check is
    // dropped, not queued.
    if (this.isActive()) await Timer.fn(() => this.isActive() && send(), this.delay);
  }
}
