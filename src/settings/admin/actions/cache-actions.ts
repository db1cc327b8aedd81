import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, firstValueFrom } from 'rxjs';
import { PromptsService } from '#ui';
import { AdminForms } from '../admin-forms';
import { AdminToolsService } from '../admin-tools-service';
import { AdminCacheClient } from '../clients/admin-cache-client';

/** A back end may run as several instances, and each knows only its own groups. */
const GROUP_REQUESTS = 5;

const FAILURE = { errorMessage: 'Failed to clear group cache:' };

/** Lists and clears the server's API caches. */
@Injectable()
export class CacheActions {
  private readonly tools = inject(AdminToolsService);
  private readonly forms = inject(AdminForms);
  private readonly prompts = inject(PromptsService);
  private readonly client = inject(AdminCacheClient);
  private readonly groups = new BehaviorSubject<readonly string[]>([]);

  readonly cacheGroups$ = this.groups.asObservable();

  async clearCacheGroup(): Promise<void> {
    await this.tools.perform(async () => {
      const key = this.forms.cache().value.groupKey.trim().toLowerCase();
      if (!key) throw new Error('No group key supplied.');
      await this.prompts.verifyProceed();
      await firstValueFrom(this.client.clearCache(key));
      await this.refreshCacheGroups();
      this.tools.toast(`Cache group [${key}] cleared.`);
      this.forms.resetForms();
    }, FAILURE);
  }

  async clearCacheAll(): Promise<void> {
    await this.tools.perform(async () => {
      await this.prompts.verifyProceed({ subHeader: 'This will clear ALL service API caches.' });
      await firstValueFrom(this.client.clearCache());
      await this.refreshCacheGroups();
      this.tools.toast('Caches cleared.');
    }, FAILURE);
  }

  async refreshCacheGroups(): Promise<void> {
    const keys: string[] = [];
    for (let request = 0; request < GROUP_REQUESTS; request++) {
      keys.push(...((await firstValueFrom(this.client.getGroups())) ?? []));
    }
    this.groups.next([...new Set(keys)]);
  }
}
