/*
 * Runs an import into one binder from start to end. The dialog only returns entries; the binder is
 * read and changed here, once the dialog has closed. Entries are matched against what the binder
 * holds at that moment, and the result goes to the collection as quantity differences in a single
 * call.
 */
import { inject, Service } from '@angular/core';
import { CollectionService } from '#collection/core';
import { ModalFactory } from '#platform';
import { ModalSwipeOptions } from '#shell/frame';
import { PromptsService } from '#ui';
import { type BinderImportResult, toQuantityChanges } from './binder-import-result';

/** Opens the import dialog, whose code is loaded on first use, and adds what it hands back. */
@Service()
export class BinderImportService {
  private readonly collection = inject(CollectionService);
  private readonly modals = inject(ModalFactory);
  private readonly prompts = inject(PromptsService);

  async importInto(binderId: string): Promise<void> {
    // A dismissal without data gives undefined, and a cancelled dialog a result without cards.
    // Both end here without a message, as does an empty list.
    const { cards } = (await this.showDialog()) ?? {};
    if (!cards?.length) return;
    const message = 'Finishing import, please wait...';
    const isAdded = await this.prompts.doInSpinner(() => this.add(binderId, cards), { message });
    if (isAdded) return;
    await this.prompts.notifyMessage({
      message: 'The binder no longer exists, so nothing was imported.',
      color: 'danger',
    });
  }

  private add(binderId: string, cards: NonNullable<BinderImportResult['cards']>): boolean {
    // The binder is looked up only now, since it may have been deleted while the dialog was open.
    // False makes the caller say so.
    const binder = this.collection.query.getEntity(binderId);
    if (!binder) return false;
    this.collection.updateBinderCardQuantityDifferences(binderId, toQuantityChanges(binder, cards));
    return true;
  }

  private async showDialog(): Promise<BinderImportResult | undefined> {
    const { ModalBinderImportComponent } = await import('./modal-binder-import-component');
    const options = ModalSwipeOptions.swipeToCloseOpts({ swipeEnabled: false });
    const modal = await this.modals.create({
      ...options,
      cssClass: [options.cssClass ?? [], 'modal-large'].flat(),
      backdropDismiss: false,
      component: ModalBinderImportComponent,
      htmlAttributes: { 'aria-label': 'Import cards' },
    });
    // The wait for the dismissal is set up before the modal is presented, so even a close during
    // its opening is caught.
    const [{ data }] = await Promise.all([
      modal.onDidDismiss<BinderImportResult>(),
      modal.present(),
    ]);
    return data;
  }
}
