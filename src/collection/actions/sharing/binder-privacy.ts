import { inject, Service } from '@angular/core';
import { type Binder, BinderSync, CollectionService } from '#collection/core';
import { AuthService, SyncState } from '#core';
import { ignoreCancel, PromptsService } from '#ui';

const SAVES_TOO = 'Any unsaved changes are saved too.';

const MAKE_PUBLIC = {
  header: 'This binder is private',
  message: `If you make it public, anyone with the link will see the binder, prices paid and notes included. ${SAVES_TOO}`,
  proceedLabel: 'Make public',
};

const MAKE_PRIVATE = {
  header: 'This binder is public',
  message: `If you make it private, only you will see the binder, and its link will stop working for others. ${SAVES_TOO}`,
  proceedLabel: 'Make private',
};

/** Decides, with the owner, whether a binder's link opens for others. */
@Service()
export class BinderPrivacy {
  private readonly auth = inject(AuthService);
  private readonly collection = inject(CollectionService);
  private readonly prompts = inject(PromptsService);
  private readonly sync = inject(BinderSync);

  isPrivate(binder: Binder): boolean {
    return !!(this.collection.query.getEntity(binder.id) ?? binder).private;
  }

  /** Asks, saves, and answers whether the change has reached the back end. */
  async setPrivate(binder: Binder, isPrivate: boolean): Promise<boolean> {
    const { id } = binder;
    if (!this.collection.query.mayEdit(binder)) {
      return this.fail('Only its owner can change who may see this binder.');
    }
    if (!this.auth.isAuthenticated()) return this.setForVisitor(id, isPrivate);
    const question = this.prompts.verifyProceed(isPrivate ? MAKE_PRIVATE : MAKE_PUBLIC);
    if (!(await question.then(() => true, ignoreCancel))) return false;

    const save = async () => {
      // To a copy that another device has replaced, the change would only be a conflict.
      await this.sync.syncAgain();
      await this.save(id, isPrivate);
    };
    await this.prompts.doInSpinner(save, { backdropDismiss: false });
    const hasArrived = this.collection.query.getSyncState(id) === SyncState.Synced;
    if (hasArrived && this.isPrivate(binder) === isPrivate) return true;
    if (isPrivate) {
      return this.fail('The binder could not be saved. It stays public until the save arrives.');
    }
    // Otherwise a later sync would publish it unannounced, and until then its link would be dead.
    void this.save(id, true);
    return this.fail('The binder could not be saved, so it is still private.');
  }

  /** A visitor's binder is on this device alone. It stays private once they have an account. */
  private async setForVisitor(id: string, isPrivate: boolean): Promise<false> {
    if (!isPrivate) {
      return this.fail(
        'Others can only see a binder that is in an account. Sign up or log in first.',
      );
    }
    await this.save(id, true);
    return false;
  }

  private async save(id: string, isPrivate: boolean): Promise<void> {
    this.collection.updateBinder({ id, private: isPrivate });
    await this.collection.commitChanges(id);
    await this.sync.settled();
  }

  private async fail(message: string): Promise<false> {
    await this.prompts.notifyMessage({ message, color: 'danger' });
    return false;
  }
}
