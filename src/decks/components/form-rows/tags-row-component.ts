/*
 * Combines a tag input with a row of suggestion buttons, both of which report a complete new list
 * through `tagsChanged`. The component never alters `tags` itself, so the parent must pass the new
 * list back in before the display, the limit and the remaining suggestions change. The checks for
 * typed text are passed on to the input element.
 */
import { Component, computed, input, output } from '@angular/core';
import { formatTagName, type TagPref } from '#decks/core';
import { TagsInputComponent } from '#ui';
import type { Nil } from '#util';
import { TagComponent } from '../tag/tag-component';

/** How many tags a deck or binder can be given. */
export const MAX_TAGS = 5;

/** The tags of a deck or binder, with suggestions that a tap adds. */
@Component({
  selector: 'qv-tags-row',
  imports: [TagComponent, TagsInputComponent],
  template: `
    <div role="group" aria-label="Tags/Labels">
      <span class="caption" aria-hidden="true">Tags/Labels</span>
      <qv-tags-input
        once
        sort
        [value]="tags()"
        [maxTags]="maxTags"
        [verifyMethod]="verify()"
        [sanitizeMethod]="sanitize()"
        (tagsChanged)="tagsChanged.emit($event)"
      />
      @if (isFull()) {
        <p>(Maximum {{ maxTags }} tags.)</p>
      } @else {
        <p>(Press 'return →' or ',' to add)</p>
      }
      @for (tag of offered(); track tag.name) {
        <button type="button" (click)="addTag(tag.name)">
          <qv-tag [color]="tag.color" [backgroundColor]="tag.bgcolor">+ {{ tag.name }}</qv-tag>
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--q-2) var(--q-4);
    }
    .caption {
      display: block;
      margin-bottom: var(--q-1);
      color: var(--q-text-2);
      font-size: var(--q-type-small);
      font-weight: 560;
    }
    p {
      margin: var(--q-1) 0 0;
      color: var(--q-text-3);
      font-size: var(--q-type-small);
    }
    button {
      min-height: var(--q-control);
      margin-inline-end: var(--q-2);
      padding: 0;
      background: none;
    }
    qv-tag {
      padding: var(--q-1) var(--q-2);
    }
  `,
})
export class TagsRowComponent {
  readonly tags = input<readonly string[] | Nil>();
  readonly suggestions = input<readonly TagPref[]>([]);
  /** Whether a typed text may become a tag. */
  readonly verify = input<(text: string) => unknown>();
  /** Gives the form in which a tag is kept. */
  readonly sanitize = input<(tag: string) => string>();

  /** The whole new list. */
  readonly tagsChanged = output<string[]>();

  protected readonly maxTags = MAX_TAGS;
  /**
   * A missing list counts as 0 tags. With a limit of 5, a list of 4 still has room, while 5 or
   * more is full, so a list that arrives over the limit is covered too.
   */
  protected readonly isFull = computed(() => (this.tags()?.length ?? 0) >= MAX_TAGS);
  /**
   * Leaves out suggestions that the list already has, and offers them again when their tag is
   * removed.
   */
  protected readonly offered = computed(() =>
    this.suggestions().filter(({ name }) => !this.isTagged(name)),
  );

  protected addTag(name: string): void {
    // The suggestion buttons stay visible when the list is full, so the limit has to be checked
    // here. Spreading into a new array matters because `sort` works in place and the input is
    // read-only: `ramp` plus a tapped `draw` emits `draw, ramp` and leaves the old list as it was.
    if (!this.isFull()) this.tagsChanged.emit([...(this.tags() ?? []), name].sort());
  }

  private isTagged(name: string): boolean {
    // Both sides are formatted before they are compared, so two spellings with the same formatted
    // name count as one tag. A missing list has no tags.
    return !!this.tags()?.some((tag) => formatTagName(tag) === formatTagName(name));
  }
}
