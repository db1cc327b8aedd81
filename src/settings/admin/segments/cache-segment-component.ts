import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { trashOutline } from 'ionicons/icons';
import { signalOf } from '#platform';
import { ChoiceComponent, DebouncedClickDirective, TextRowComponent } from '#ui';
import { CacheActions } from '../actions/cache-actions';
import { AdminForms } from '../admin-forms';
import { AdminToolsService } from '../admin-tools-service';

/** Clears the server's API caches: one group, or all. */
@Component({
  selector: 'app-cache-segment',
  imports: [ChoiceComponent, DebouncedClickDirective, IonButton, IonIcon, TextRowComponent],
  template: `
    @let form = forms.cache();
    <div class="divider"><h3>Clear Cache Group</h3></div>
    <div class="entry">
      <qv-choice
        label="Group"
        placeholder="Group"
        header="Cache Group Key"
        subHeader="Clear only the specified cache group."
        [options]="options()"
        [textOf]="textOf"
        [value]="form.value.groupKey"
        (chosen)="groupKey.setValue($event)"
      />
      <qv-text-row
        label=""
        fieldLabel="Group Key"
        placeholder="Group Key"
        [value]="form.value.groupKey"
        (edited)="groupKey.setValue($event)"
      />
      <ion-button
        debounced="1000"
        [disabled]="working() || !form.valid"
        (debouncedClick)="actions.clearCacheGroup()"
      >
        <ion-icon slot="start" name="trash-outline" aria-hidden="true" />
        Clear
      </ion-button>
    </div>

    <div class="divider"><h3>Clear ALL Caches</h3></div>
    <div class="row">
      <span>
        <b>WARNING:</b> This will clear all API caches including potentially long-running operations
      </span>
      <ion-button
        color="danger"
        debounced="1000"
        aria-label="Clear all caches"
        [disabled]="working()"
        (debouncedClick)="actions.clearCacheAll()"
      >
        <ion-icon slot="start" name="trash-outline" aria-hidden="true" />
        Clear
      </ion-button>
    </div>
  `,
  styleUrl: './segment.css',
  styles: `
    qv-choice {
      max-width: 28%;
      margin-inline: var(--q-2) calc(-1 * var(--q-2));
    }
  `,
})
export class CacheSegmentComponent {
  protected readonly actions = inject(CacheActions);
  protected readonly forms = inject(AdminForms);
  protected readonly working = inject(AdminToolsService).working;
  protected readonly groupKey = this.forms.cacheForm.controls.groupKey;

  private readonly groups = signalOf(this.actions.cacheGroups$);
  protected readonly options = computed(() => ['', ...this.groups()]);
  protected readonly textOf = (key: string) => key || 'None';

  constructor() {
    addIcons({ trashOutline });
  }
}
