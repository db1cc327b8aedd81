import { Pipe, type PipeTransform } from '@angular/core';
import { html } from '../markup';

/** Markup for `[innerHTML]` with a span around each character, so that all can be equally wide. */
@Pipe({ name: 'monospace' })
export class MonospacePipe implements PipeTransform {
  transform<T extends string | number | null | undefined>(
    value: T,
    options?: { class?: string },
  ): string | T {
    if (!value) return value;
    const name = options?.class ?? 'monospace';
    const items = [...String(value)].map(
      (sign) => html`<span class="${name}__item">${sign.trim()}</span>`,
    );
    return html`<span class="${name}">${items}</span>`.toString();
  }
}
