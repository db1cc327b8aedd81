import { booleanAttribute, Component, DestroyRef, inject, Injector, input } from '@angular/core';
import { ShortcutService } from './shortcut-service';

const HOLD_TIME = 1000;

/** Opens the dialog that lists the shortcuts of the page in view. Escape closes it. */
@Component({
  selector: 'qv-shortcuts-help',
  template: '',
  host: {
    hidden: '',
    '(document:keydown)': 'onKeyDown($event)',
    '(document:keyup)': 'cancelHold()',
    '(window:blur)': 'cancelHold()',
  },
})
export class ShortcutsHelpComponent {
  /** Holding the command key alone opens the dialog, as on a tablet with a keyboard. */
  readonly revealOnHold = input(false, { transform: booleanAttribute });

  private readonly service = inject(ShortcutService);
  private readonly injector = inject(Injector);
  private dialog?: Promise<HTMLIonModalElement>;
  private hold?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.cancelHold());
  }

  async reveal(): Promise<void> {
    if (this.dialog) return;
    // Read now: once the dialog is open it covers the page, whose keys then rest.
    const shortcuts = this.service.active();
    this.dialog = import('./shortcuts-dialog').then(({ ShortcutsDialog }) =>
      ShortcutsDialog.open(this.injector, shortcuts),
    );
    const closed = this.dialog.then((dialog) => dialog.onDidDismiss());
    const forget = () => (this.dialog = undefined);
    closed.then(forget, forget);
    await this.dialog;
  }

  async hide(): Promise<void> {
    await (await this.dialog)?.dismiss();
  }

  toggle(): Promise<void> {
    return this.dialog ? this.hide() : this.reveal();
  }

  protected onKeyDown(event: KeyboardEvent): void {
    if (event.repeat) return;
    this.cancelHold();
    if (event.key === 'Meta' && this.revealOnHold()) {
      this.hold = setTimeout(() => void this.reveal(), HOLD_TIME);
    }
  }

  protected cancelHold(): void {
    clearTimeout(this.hold);
  }
}
