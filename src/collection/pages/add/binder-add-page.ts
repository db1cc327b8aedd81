import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { distinctUntilChanged, map, of, startWith, switchMap, take, tap } from 'rxjs';
import { type Binder, BindersClient, CollectionService } from '#collection/core';
import { CardPickerService } from '#search/picker';
import { TemplateDetailComponent } from '#shell/frame';
import {
  FormKeeper,
  SegmentBarComponent,
  TextRowComponent,
  ToggleRowComponent,
  TourStepDirective,
} from '#ui';
import { BinderBasicsComponent } from '../binder-basics-component';
import {
  type BinderForm,
  emptyBinderForm,
  formOfCopy,
  isValidBinderForm,
  MAX_DESCRIPTION_LENGTH,
} from './binder-form';

/** Creates a binder: an empty one, or a copy of the one that the route names. */
@Component({
  selector: 'app-binder-add',
  imports: [
    BinderBasicsComponent,
    IonButton,
    SegmentBarComponent,
    TemplateDetailComponent,
    TextRowComponent,
    ToggleRowComponent,
    TourStepDirective,
  ],
  templateUrl: './binder-add-page.html',
  styleUrl: '../side-page.css',
  styles: `
    .lead {
      margin: var(--q-3) var(--q-4);
      color: var(--q-text-2);
      font-size: var(--q-type-body);
    }
    ion-button {
      flex: 1;
    }
  `,
})
export class BinderAddPage {
  private readonly collection = inject(CollectionService);
  private readonly picker = inject(CardPickerService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  /** A copy has a form of its own, or the next new binder would begin with the copy's name. */
  private readonly keeper = new FormKeeper(
    this.route.snapshot.paramMap.has('id') ? 'cloneBinder' : 'addBinder',
    emptyBinderForm(
      this.collection.query.getValue().ui.defaultType ?? BindersClient.BINDER_TYPE_DEFAULT.value,
    ),
  );
  /** Undefined while a copy waits for its source, and null when there is none. */
  private readonly sourceBinder = toSignal(
    this.route.paramMap.pipe(
      map((params) => params.get('id')),
      distinctUntilChanged(),
      switchMap((id) =>
        id ? this.collection.loadBinderById(id).pipe(take(1), startWith(undefined)) : of(null),
      ),
      tap((source) => source && this.copyFrom(source)),
    ),
  );
  /** The values that were submitted, which stay on screen while the page closes. */
  private readonly submitted = signal<BinderForm | null>(null);

  protected readonly segments = ['details', 'advanced'];
  protected readonly segment = signal('details');
  protected readonly maxDescriptionLength = MAX_DESCRIPTION_LENGTH;
  protected readonly isTour = toSignal(
    this.route.queryParamMap.pipe(map((query) => query.has('tour'))),
  );
  protected readonly form = computed(() => this.submitted() ?? this.keeper.values());
  protected readonly canContinue = computed(
    () => this.sourceBinder() !== undefined && !this.submitted() && isValidBinderForm(this.form()),
  );

  protected update(fields: Partial<BinderForm>): void {
    if (this.submitted()) return;
    this.keeper.update(fields);
    if (fields.type && fields.type !== 'arena') this.collection.updateDefaultType(fields.type);
  }

  protected async chooseBinderIcon(): Promise<void> {
    const choice = await this.picker.chooseCard({
      opts: { unique: false },
      showFinishSelect: false,
    });
    const { id, oracle_id } = choice?.selected ?? {};
    if (id && oracle_id) this.update({ featuredCard: { id, oracle_id } });
  }

  protected async continue(): Promise<void> {
    if (!this.canContinue()) return;
    const form = this.form();
    this.submitted.set(form);
    try {
      const { id } = await this.collection.createBinder({
        ...form,
        icon: form.featuredCard,
        cards: this.sourceBinder()?.cards ?? {},
      });
      // A new binder is sent when the user saves what they add. In a copy, nothing may be left to add.
      if (this.sourceBinder()) void this.collection.syncBinders();
      this.keeper.drop();
      const outlets = { primary: ['collection', id], detail: null };
      // Replacing, or going back would open this form again.
      await this.router.navigate(['/', { outlets }], { replaceUrl: true });
    } catch (error) {
      this.submitted.set(null);
      throw error;
    }
  }

  private copyFrom(source: Binder): void {
    const names = this.collection.query.getAll().map(({ name }) => name);
    this.keeper.update(formOfCopy(source, names));
  }
}
