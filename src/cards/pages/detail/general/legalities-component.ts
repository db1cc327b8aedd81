/*
 * Lists a card's legalities, one entry per format, and marks the one named by the URL's `format`
 * parameter. Card and URL are separate signals, so either can change without the other being read
 * again.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import type { Card } from '#cards/core';
import { DayPipe, TitleCasePipe, TitleifyPipe } from '#ui';
import { LegalitynamePipe } from '../widgets/legalityname-pipe';

/**
 * Keys that sit among the legalities but name no format; without this filter they would be listed
 * as such.
 */
const NO_FORMATS = ['created', 'updated'];

/** Where a card may be played. The format that the URL names stands out. */
@Component({
  selector: 'qv-legalities',
  imports: [DayPipe, LegalitynamePipe, TitleCasePipe, TitleifyPipe],
  template: `
    <h3 class="divider">Formats / Legalities:</h3>
    <ul>
      @for (entry of legalities(); track entry.name) {
        <li [class]="entry.legality" [attr.aria-current]="entry.name === format() || null">
          <span class="badge q-cut">{{ entry.name | legalityname }}</span>
          <span class="legality">{{ entry.legality | titleify | titlecase }}</span>
        </li>
      }
    </ul>
    @if (card().updated | day; as updated) {
      <p class="updated">Updated: {{ updated }}</p>
    }
  `,
  styleUrls: ['../section.css', './legalities-component.css'],
})
export class LegalitiesComponent {
  readonly card = input.required<Card>();

  private readonly query = toSignal(inject(ActivatedRoute).queryParamMap);

  /**
   * Trimmed and lowercased, so " Modern" in the URL matches the key "modern". Without the
   * parameter no entry is marked.
   */
  protected readonly format = computed(() => this.query()?.get('format')?.trim().toLowerCase());
  protected readonly legalities = computed(() =>
    Object.entries(this.card().legalities ?? {})
      .filter(([name]) => !NO_FORMATS.includes(name))
      .map(([name, legality]) => ({ name, legality })),
  );
}
