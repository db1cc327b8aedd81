/*
 * Edits a binder's describing fields through a buffer and lets its owner save, discard or settle a
 * conflict. Changes from the form pass through `onChanged` into `editable`, which writes them to
 * the collection after a pause. Actions that depend on the stored binder must therefore deal with
 * pending edits first: they flush them if the edits should count, and drop them if they should go.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { listify } from '#cards/core';
import { BinderActionsService } from '#collection/actions';
import { ActiveBinderService, type Binder, CollectionService } from '#collection/core';
import { SyncState } from '#core';
import { signalOf, transaction } from '#platform';
import { CardPickerService } from '#search/picker';
import { TemplateDetailComponent } from '#shell/frame';
import { SyncResolutionButtonComponent, SyncResolutionStatusComponent } from '#shell/services';
import {
  EditBuffer,
  RequestFailedComponent,
  SegmentBarComponent,
  SegmentManagerService,
  TextRowComponent,
} from '#ui';
import { MAX_DESCRIPTION_LENGTH } from '../add/binder-form';
import { BinderBasicsComponent } from '../binder-basics-component';
import { ROUTED_BINDER_PROVIDERS, RoutedBinder } from '../routed-binder';
import { BinderChangesComponent } from './binder-changes-component';

const WRITE_DELAY_MS = 500;

/** Edits what describes a binder, and lists its unsaved changes. Read-only for all but its owner. */
@Component({
  selector: 'app-binder-edit-details',
  imports: [
    BinderBasicsComponent,
    BinderChangesComponent,
    IonButton,
    IonItem,
    IonLabel,
    RequestFailedComponent,
    SegmentBarComponent,
    SyncResolutionButtonComponent,
    SyncResolutionStatusComponent,
    TemplateDetailComponent,
    TextRowComponent,
  ],
  providers: [ROUTED_BINDER_PROVIDERS, SegmentManagerService],
  templateUrl: './binder-edit-details-page.html',
  styleUrl: '../side-page.css',
  styles: `
    qv-sync-resolution-button {
      flex: 1;
    }
  `,
})
export class BinderEditDetailsPage {
  private readonly actions = inject(BinderActionsService);
  private readonly active = inject(ActiveBinderService);
  private readonly collection = inject(CollectionService);
  private readonly picker = inject(CardPickerService);
  protected readonly routed = inject(RoutedBinder);
  protected readonly segments = inject(SegmentManagerService);
  protected readonly segment = signalOf(this.segments.current$);
  protected readonly maxDescriptionLength = MAX_DESCRIPTION_LENGTH;
  /**
   * Nothing is shown or edited while the route's binder is reported as not found.
   */
  protected readonly binder = computed(() =>
    this.routed.notFound() ? undefined : this.routed.binder(),
  );
  protected readonly canEdit = this.routed.canEdit;
  protected readonly dirty = toSignal(this.active.dirty$, { initialValue: false });
  protected readonly head = toSignal(this.active.head$);
  protected readonly syncState = toSignal(this.active.syncState$);
  protected readonly isSyncConflict = computed(() => this.syncState() === SyncState.Obsolete);
  /**
   * Collects quick successive edits, such as typing, so that the collection is not updated at
   * every key.
   */
  protected readonly editable = new EditBuffer<Binder>({
    stored: this.binder,
    write: (fields) => this.collection.updateBinder(fields),
    delay: WRITE_DELAY_MS,
  });

  constructor() {
    // The segments that the page knows; a route without one opens 'general'.
    this.segments.allow(['general', 'changes']);
    this.segments
      .manage(inject(ActivatedRoute).paramMap, { fallback: 'general' })
      .pipe(takeUntilDestroyed())
      .subscribe();
  }

  protected onChanged(fields: Partial<Binder>): void {
    // Edits of anyone who may not change the binder end here, whatever control they come from.
    if (this.canEdit()) this.editable.set(fields);
  }

  protected showSegment(segment: string): void {
    // Writes pending edits first, because the list of changes compares the stored binder and would
    // lack them.
    this.editable.flush();
    this.segments.set(segment);
  }

  protected save({ id }: Binder): void {
    transaction(() => {
      // The flush has to come before the commit, or the last edits would be missing from what is
      // saved.
      this.editable.flush();
      this.collection.updateBinderUI(id, { editing: false });
      void this.collection.commitChanges(id);
    });
  }

  protected keepOurs(binder: Binder): void {
    this.editable.flush();
    // Reads the binder again, because the flush may just have stored a newer one than the
    // argument.
    void this.collection.resolveConflictOurs(this.binder() ?? binder);
  }

  protected undoAll(binder: Binder): void {
    // Pending edits are dropped, not flushed: written later, they would bring back part of what is
    // being undone.
    this.editable.drop();
    // In a conflict, undoing means taking the other side's copy; otherwise the local changes are
    // discarded.
    if (this.isSyncConflict()) void this.collection.resolveConflictTheirs(binder);
    else this.collection.discardChanges(binder.id);
  }

  protected togglePrivacy(binder: Binder): void {
    // Pending edits are stored before the action changes the same binder.
    this.editable.flush();
    void this.actions.setPrivate(binder, !binder.private);
  }

  protected async chooseBinderIcon({ cards }: Binder): Promise<void> {
    // Offers only cards that are in this binder. The choice goes through `onChanged` like any
    // other edit, and closing the picker without one changes nothing.
    const choice = await this.picker.chooseCard({
      population: listify(cards),
      opts: { unique: false },
      showFinishSelect: false,
    });
    const { id, oracle_id } = choice?.selected ?? {};
    if (id && oracle_id) this.onChanged({ featuredCard: { id, oracle_id } });
  }
}
