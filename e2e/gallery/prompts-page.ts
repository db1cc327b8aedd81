/*
 * Runs one sample per button and lists the results in the order in which they come. Each sample
 * returns a promise; `run` turns a rejection into `cancelled`, while successes are noted by the
 * samples themselves.
 */
import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { copy, trash } from 'ionicons/icons';
import { ActionMenuService, html, PromptsService, UndoToastService } from '#ui';

/**
 * Markup in place of a name, so that the prompts show how they print it.
 */
const NAME = '<img src=x onerror=alert(1)>';

/** Every kind of prompt, about a deck with a hostile name; outcomes are listed below. */
@Component({
  selector: 'app-prompts-page',
  imports: [IonButton],
  template: `
    <main>
      @for (sample of samples; track sample[0]) {
        <ion-button color="secondary" (click)="run(sample[1])">{{ sample[0] }}</ion-button>
      }
      <output>{{ log().join(', ') }}</output>
    </main>
  `,
  styles: 'main { padding: 120px 12px } output { display: block }',
})
export default class PromptsPage {
  private readonly prompts = inject(PromptsService);
  private readonly menus = inject(ActionMenuService);
  private readonly undo = inject(UndoToastService);
  protected readonly log = signal<string[]>([]);

  protected readonly samples = Object.entries({
    Confirmation: () => this.confirm('confirmed'),
    // Both prompts are requested before either is answered. If both are refused, `Promise.all`
    // rejects once, so `cancelled` is noted once.
    Two: () => Promise.all([this.confirm('lower'), this.confirm('upper')]),
    // The tag function receives the bold tags as literal text and the name as a separate value.
    Markup: () =>
      this.prompts.notifyMessageAlert({ header: 'Saved', message: html`<b>${NAME}</b> is safe.` }),
    Entry: () => this.prompts.promptValue({ header: 'Rename' }).then((text) => this.note(text)),
    Slow: () =>
      this.prompts.promptChoice({
        buttons: [
          {
            text: 'Send',
            role: 'default',
            // The comma expression notes the click, then returns a promise that never settles, so
            // the handler stays pending.
            handler: () => (this.note('sent'), new Promise(() => undefined)),
          },
        ],
      }),
    Toast: () => this.prompts.notifyMessage({ message: `Added to ${NAME}`, duration: 0 }),
    Undoable: () => this.undo.displayUndo(html`Deleted <b>${NAME}</b>`, () => this.note('undone')),
    // Never settles either, so the spinner's work has no end.
    Wait: () => this.prompts.doInSpinner(new Promise(() => undefined)),
    Menu: () =>
      this.menus.show({
        header: NAME,
        entries: [
          { text: 'Delete', icon: 'trash', role: 'destructive' },
          { text: `Clone ${NAME}`, icon: 'copy', handler: () => this.note('cloned') },
        ],
      }),
  });

  constructor() {
    addIcons({ copy, trash });
  }

  protected run(sample: () => Promise<unknown>): void {
    sample().catch(() => this.note('cancelled'));
  }

  /**
   * A refusal rejects at the `await`, skips the note and reaches the `catch` in `run`.
   */
  private async confirm(outcome: string): Promise<void> {
    await this.prompts.verifyProceed({ subHeader: outcome, message: `Delete ${NAME}?` });
    this.note(outcome);
  }

  private note(outcome: string): void {
    this.log.update((log) => [...log, outcome]);
  }
}
