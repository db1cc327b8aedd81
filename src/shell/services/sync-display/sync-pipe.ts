/*
 * Turns a sync state into an icon name, an icon class or plain text through one lookup table.
 * Creating the pipe also registers the icons that the table names, so a template can hand the
 * result straight to an `ion-icon`.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { addIcons } from 'ionicons';
import {
  alertCircleOutline,
  cloudDoneOutline,
  cloudUploadOutline,
  cloudyNightOutline,
  syncOutline,
} from 'ionicons/icons';
import type { SyncState } from '#core';

type SyncIcon = Partial<Record<string, string>>;

const BUSY = {
  'icon-name': 'sync-outline',
  'icon-class': 'animate-spin-right animate-duration-2000',
};
const TROUBLE = { 'icon-name': 'alert-circle-outline', 'icon-class': 'text-danger' };

const ICONS: Partial<Record<SyncState, SyncIcon>> = {
  DIRTY: { 'icon-name': 'cloudy-night-outline' },
  DISABLED: { 'icon-name': 'cloud-upload-outline' },
  DELETING: BUSY,
  LOADING: BUSY,
  SAVING: BUSY,
  FAILED: TROUBLE,
  OBSOLETE: TROUBLE,
  SYNCED: { 'icon-name': 'cloud-done-outline' },
};

/** The "icon-name" or "icon-class" of a sync state; where there is none, the state's own text. */
@Pipe({ name: 'sync' })
export class SyncPipe implements PipeTransform {
  constructor() {
    addIcons({ alertCircleOutline, cloudDoneOutline, cloudUploadOutline });
    addIcons({ cloudyNightOutline, syncOutline });
  }

  transform(state: SyncState | null | undefined, options?: { convert?: string }): string {
    // An entry may lack the key that is asked for: `SYNCED` has a name but no class, so
    // 'icon-class' gives 'SYNCED'. A missing state gives an empty text.
    return state ? (ICONS[state]?.[options?.convert ?? ''] ?? state) : '';
  }
}
