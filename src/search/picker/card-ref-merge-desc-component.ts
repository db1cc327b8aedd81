/*
 * Turns a merge mode into the sentence that explains it, as plain text without a box of its own.
 */
import { Component, computed, input } from '@angular/core';
import { getOwn, type Nil } from '#util';
import type { CardMergeMode } from './card-picker-result';

/**
 * Keyed by `CardMergeMode`, so a mode added there doesn't compile until it has a sentence here.
 */
const DESCRIPTIONS: Record<CardMergeMode, string> = {
  append: 'Create new entries. Existing quantities and details will be unchanged.',
  merge: 'Update existing quantities. Details will be added to matching entries.',
  overwrite: 'Update existing quantities. Details will overwrite matching entries.',
};

/** One sentence on what a merge mode does. */
@Component({
  selector: 'qv-card-ref-merge-desc',
  template: '{{ text() }}',
  styles: ':host { display: contents; }',
})
export class CardRefMergeDescComponent {
  readonly mode = input<string | Nil>();

  /**
   * The last fallback keeps the text a string when no description is found.
   */
  protected readonly text = computed(() => getOwn(DESCRIPTIONS, this.mode() ?? '') ?? '');
}
