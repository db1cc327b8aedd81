/*
 * Splits a search match into label, leading text, highlighted hit and trailing text, all derived
 * from the one `match` input.
 */
import { Component, computed, input } from '@angular/core';
import { getZoneName, type ListMatch } from '#decks/core';

/** The text in which a quick search found its term, with the match highlighted. */
@Component({
  selector: 'qv-match-excerpt',
  template: `
    @if (label()) {
      <b>{{ label() }}: </b>
    }
    <span>{{ before() }}</span>
    <mark>{{ match().exerpt }}</mark>
    <span>{{ match().suffixFull }}</span>
  `,
  styles: `
    mark {
      background: var(--q-lamp-wash);
      color: var(--q-lamp-text);
    }
    b {
      font-weight: var(--q-weight-strong);
    }
  `,
})
export class MatchExcerptComponent {
  readonly match = input.required<ListMatch>();

  /**
   * A match without a location counts as one in the name. Names and descriptions get no label,
   * while other locations show their short zone name.
   */
  protected readonly label = computed(() => {
    const { location = 'name' } = this.match();
    const speaksForItself = location === 'name' || location === 'description';
    return speaksForItself ? '' : getZoneName(location, { style: 'short' });
  });

  /**
   * A description shows its short prefix, marked when it was cut: `deals 3` becomes `... deals 3`.
   * Elsewhere, including a missing location, the full prefix is shown.
   */
  protected readonly before = computed(() => {
    const { location, prefix, prefixFull, prefixTruncated } = this.match();
    return location === 'description' ? `${prefixTruncated ? '... ' : ''}${prefix}` : prefixFull;
  });
}
