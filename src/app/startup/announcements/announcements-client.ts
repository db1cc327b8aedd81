/*
 * Requests the announcement for one version, with the platform fixed to "unified"; callers must be
 * ready for `null` in place of an announcement.
 */
import { Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { LegacyServiceAddress, RestApi } from '#core';
import type { Announcement } from './announcement';

@Service()
export class AnnouncementsClient {
  private readonly api = new RestApi(LegacyServiceAddress);

  getLatestAnnouncement(version: string): Observable<Announcement | null> {
    return this.api.get(['content', 'announcements'], { query: { version, platform: 'unified' } });
  }
}
