/*
 * Fetches the announcement for a version through a short-lived cache, and derives button labels
 * and actions from its optional fields. What was read is kept as one map from id to `true` under a
 * single storage key, which `isRead` and `markRead` both reach through `readSeen`. A failing
 * storage is not reported to the caller: the announcement then counts as unread.
 */
import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import {
  AppConstants,
  CacheService,
  inAppUrl,
  PlatformService,
  StorageService,
  TrackingService,
} from '#core';
import { BrowserService, SYSTEM_BROWSER, VersionService } from '#shell/services';
import type { Announcement } from './announcement';
import { AnnouncementsClient } from './announcements-client';

export type AnnouncementEvent = 'present' | 'later' | 'cancel' | 'proceed' | 'video';

const CACHE_SECONDS = 60;
/**
 * Only the length is compared: "http:/" has 6 characters and is no link, while 7 characters are
 * enough for one.
 */
const LONGEST_NON_LINK = 6;

/** Fetches the current announcement, and knows what its buttons say and do. */
@Service()
export class AnnouncementService {
  static readonly ANNOUNCEMENT_CACHE_GROUP_KEY = '_qv_announce';
  static readonly ANNOUNCEMENT_LATEST_CACHE_KEY = '_qv_announce_latest';
  static readonly ANNOUNCEMENT_SEEN_KEY = '_qv_announce_seen';

  private readonly client = inject(AnnouncementsClient);
  private readonly cache = inject(CacheService);
  private readonly storage = inject(StorageService);
  private readonly version = inject(VersionService);
  private readonly platform = inject(PlatformService);
  private readonly browser = inject(BrowserService);
  private readonly navigation = inject(NavController);
  private readonly tracking = inject(TrackingService);

  fetch(version = this.version.getVersion().version): Promise<Announcement | null> {
    // With the version in the key, the answer for one version is not served to another. The group
    // key is the same for them all.
    const key = AnnouncementService.ANNOUNCEMENT_LATEST_CACHE_KEY + version;
    const latest$ = this.client.getLatestAnnouncement(version);
    const groupKey = AnnouncementService.ANNOUNCEMENT_CACHE_GROUP_KEY;
    return firstValueFrom(
      this.cache.loadFromObservable(key, latest$, { groupKey, ttl: CACHE_SECONDS }),
    );
  }

  /** An update stays unread: it is to come back until the user has the new version. */
  async openAnnouncement(announcement: Announcement): Promise<void> {
    const { url, pageParams } = announcement;
    // A page that `inAppUrl` turns down, such as one that begins with "//", leaves the choice to
    // `url`.
    const page = inAppUrl(announcement.page);
    if (page || url) {
      // The page wins where both are given. Marking starts along with the opening, so the
      // announcement is recorded as read even if the opening is rejected.
      const opened = page ? this.navigation.navigateForward(page, pageParams) : this.visit(url);
      await Promise.all([opened, this.markRead(announcement)]);
    } else if (this.isUpdate(announcement)) {
      // Outside iOS and Android there is no store address, and `visit` then does nothing.
      await this.visit(this.storeUrl());
    }
  }

  openAnnouncementVideo({ videoUrl }: Announcement): Promise<void> {
    return this.visit(videoUrl);
  }

  ignoreAnnouncement(announcement: Announcement): Promise<void> {
    return this.markRead(announcement);
  }

  async isRead({ id }: Announcement): Promise<boolean> {
    // Without an id an announcement is never read. A storage that can't be read gives the same
    // answer, so in doubt it is shown again.
    return !!id && (await this.readSeen().catch(() => undefined))?.[id] === true;
  }

  async markRead({ id }: Announcement): Promise<void> {
    if (!id) return;
    try {
      // Copies the earlier ids along; before the first mark there is no map, and spreading `null`
      // or `undefined` adds nothing. If the read fails, the write is skipped too, so the stored
      // map is not replaced by one with a single id.
      const seen = { ...(await this.readSeen()), [id]: true };
      await (await this.storage.instance()).set(AnnouncementService.ANNOUNCEMENT_SEEN_KEY, seen);
    } catch {
      // At worst the announcement is shown once more.
    }
  }

  /**
   * A `page` alone does not count, so it brings no third button.
   */
  isActionRequired(announcement: Announcement): boolean {
    return this.isLinkAvailable(announcement) || this.isUpdate(announcement);
  }

  isLinkAvailable({ url }: Announcement): boolean {
    return !!url && url.length > LONGEST_NON_LINK;
  }

  isUpdate({ type }: Announcement): boolean {
    return type === 'update';
  }

  /**
   * An empty label falls back to the default just as a missing one does, here and in the other two
   * labels.
   */
  getCancelLabel({ cancelButtonLabel }: Announcement): string {
    return cancelButtonLabel || 'Ignore';
  }

  /**
   * The operators' label comes first, then the kind: an update that also has a link says "Update
   * now", not "See more".
   */
  getContinueLabel(announcement: Announcement): string {
    if (announcement.continueButtonLabel) return announcement.continueButtonLabel;
    if (this.isUpdate(announcement)) return 'Update now';
    return this.isLinkAvailable(announcement) ? 'See more' : 'Okay';
  }

  getLaterLabel({ laterButtonLabel }: Announcement): string {
    return laterButtonLabel || 'Remind me later';
  }

  track(event: AnnouncementEvent, { id }: Announcement): void {
    void this.tracking.track(`announcement-${event}`, { category: 'announcements', label: id });
  }

  private async readSeen(): Promise<Record<string, boolean> | null | undefined> {
    const storage = await this.storage.instance();
    return storage.get<Record<string, boolean>>(AnnouncementService.ANNOUNCEMENT_SEEN_KEY);
  }

  private storeUrl(): string | undefined {
    if (this.platform.is('ios')) return `https://apps.apple.com/gb/app/${AppConstants.APP_ID_IOS}`;
    if (!this.platform.is('android')) return undefined;
    return `https://play.google.com/store/apps/details?id=${AppConstants.APP_ID_GOOGLE}`;
  }

  private async visit(url: string | undefined): Promise<void> {
    if (url) await this.browser.open({ url, windowName: SYSTEM_BROWSER });
  }
}
