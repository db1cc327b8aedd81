/*
 * Edits the notes of the routed deck in a textarea. Each input event puts the whole text into an
 * edit buffer, which passes changes on to the decks service. Done flushes the buffer and then
 * closes the outlet. Without the right to edit, the textarea is read-only and the footer with the
 * button is absent.
 */
import { Component, inject } from '@angular/core';
import type { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { RoutedDeck } from '#decks/components';
import { type Deck, DecksService } from '#decks/core';
import { NamedOutletService } from '#navigation';
import { TemplateDetailComponent } from '#shell/frame';
import { EditBuffer } from '#ui';
import { DeckStatusComponent } from '../deck-status-component';

/**
 * Given to the buffer as its delay, so the last keystrokes may still be waiting there when Done is
 * pressed.
 */
const WRITE_DELAY_MILLIS = 50;

/** The free text of a deck. What is typed is an unsaved edit of the deck, like any other. */
@Component({
  selector: 'app-decklist-edit-notes',
  imports: [DeckStatusComponent, IonButton, TemplateDetailComponent],
  template: `
    <qv-template-detail
      name="Notes & strategy"
      expandContentHeight
      [titleCase]="false"
      [fullscreen]="false"
    >
      <app-deck-status slot="content" [routed]="routed" />
      @if (buffer.value(); as deck) {
        <textarea
          #area
          slot="content"
          aria-label="Notes"
          [readOnly]="!routed.canEdit()"
          [placeholder]="
            routed.canEdit()
              ? 'Enter notes for your deck.'
              : 'No notes have been entered for this deck.'
          "
          [value]="deck.notes ?? ''"
          (input)="buffer.set({ notes: area.value })"
        ></textarea>
      }
      @if (routed.canEdit()) {
        <div slot="footer" class="bar">
          <ion-button class="fill" [disabled]="!routed.isDirty()" (click)="save()">Done</ion-button>
        </div>
      }
    </qv-template-detail>
  `,
  styleUrl: '../side-page.css',
  styles: `
    textarea {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
      padding: var(--q-4);
      border: 0;
      outline: none;
      background: none;
      color: var(--q-text);
      font:
        var(--q-type-touch) / 1.5 ui-monospace,
        monospace;
      resize: none;
    }
    ::placeholder {
      color: var(--q-text-3);
    }
  `,
})
export class DecklistEditNotesPage {
  private readonly decks = inject(DecksService);
  private readonly outlets = inject(NamedOutletService);

  /**
   * Has to stay above the buffer: field initializers run in order, and the buffer's options read
   * routed.deck at once.
   */
  protected readonly routed = new RoutedDeck();
  protected readonly buffer = new EditBuffer<Deck>({
    stored: this.routed.deck,
    write: (fields) => this.decks.updateDeck(fields),
    delay: WRITE_DELAY_MILLIS,
  });

  protected save(): void {
    // Flushing comes first, so that text still held back by the delay is written before the page
    // goes away.
    this.buffer.flush();
    void this.outlets.close();
  }
}

/**
 * All three paths show the same page. They cannot be confused, since they differ in their number
 * of segments: none, one, or two starting with "deck".
 */
export const DecklistEditNotesPageModule: Routes = ['', ':id', 'deck/:id'].map((path) => ({
  path,
  component: DecklistEditNotesPage,
}));
