import { Directive, Input } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';

export type HostingModal = Pick<HTMLIonModalElement, 'componentProps' | 'dismiss'>;

/** The base of a page that is shown either by a route or as the content of a modal. */
@Directive()
export abstract class ModalAwareDirective {
  private readonly hostingModal = new BehaviorSubject<HostingModal | undefined>(undefined);

  /** No signal input, since a modal assigns itself and its properties to plain fields. */
  @Input()
  set modal(modal: HostingModal | undefined) {
    this.hostingModal.next(modal);
  }

  get modal(): HostingModal | undefined {
    return this.hostingModal.value;
  }

  async dismiss(result?: unknown): Promise<boolean> {
    return this.modal?.dismiss(result) ?? false;
  }

  getModalProperty(name: string): unknown {
    return this.modal?.componentProps?.[name];
  }

  isModal(): boolean {
    return !!this.modal;
  }

  isModal$(): Observable<HostingModal | undefined> {
    return this.hostingModal.asObservable();
  }
}
