import { EnvironmentInjector, inject, runInInjectionContext, Service } from '@angular/core';
import type { ModalController } from '@ionic/angular/modal-controller';
import { returningFocusInPlace } from './remember-focus';

type ModalOptions = Parameters<ModalController['create']>[0];

/** Creates Ionic's modals, whose code stays out of the first load. */
@Service()
export class ModalFactory {
  private readonly injector = inject(EnvironmentInjector);
  private controller?: Promise<ModalController>;

  async create(options: ModalOptions): Promise<HTMLIonModalElement> {
    return returningFocusInPlace((await this.load()).create(options));
  }

  /** Fetches the code ahead of the first modal. A failed download is tried again. */
  load(): Promise<ModalController> {
    return (this.controller ??= import('@ionic/angular/modal-controller').then(
      ({ ModalController }) => runInInjectionContext(this.injector, () => new ModalController()),
      (error: unknown) => {
        this.controller = undefined;
        throw error;
      },
    ));
  }
}
