/*
 * Turns text with backticks into markup, passing each piece through the html tag, which escapes
 * it.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { html } from '../markup';

/** Markup for `[innerHTML]` in which text between backticks is code. */
@Pipe({ name: 'markdown' })
export class MarkdownPipe implements PipeTransform {
  transform(
    text: string | null | undefined,
    options?: { class?: string },
  ): string | null | undefined {
    if (!text) return text;
    const name = options?.class ?? 'markdown';
    // Splitting puts code at the odd indexes: "a `b` c" gives three pieces, of which the middle
    // one is wrapped.
    const pieces = text.split('`').map((piece, index) => {
      if (index % 2) return html`<code class="${name}">${piece.trim()}</code>`;
      return html`${piece}`.toString().replace(/\r?\n/, '<br><br>');
    });
    return pieces.join('');
  }
}
