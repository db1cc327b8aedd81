/*
 * Draws one tag with the controls for its kind and hands what the user does to DeckTagsService.
 * The label, badge and colours all derive from the `tag` input, so a change shows once the parent
 * passes in the updated tag.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { oncePerPress } from '#cards/components';
import { AuthService } from '#core';
import { DeckTagsService, type TagPref } from '#decks/core';
import { readableTextColor, TitleCasePipe } from '#ui';

/** One tag of the filter. Mode tags have a switch; the others a checkbox, a colour and a menu. */
@Component({
  selector: 'app-tag-row',
  imports: [IonCheckbox, IonToggle, TitleCasePipe],
  template: `
    @let pref = tag();
    @let name = pref.name | titlecase;
    @let label = pref.count >= 0 ? name + ' (' + pref.count + ')' : name;
    @if (kind() === 'switch') {
      <span class="badge" aria-hidden="true" [attr.data-initial]="initial()"></span>
      <ion-toggle
        justify="space-between"
        [checked]="pref.enabled"
        [disabled]="disabled()"
        (ionChange)="toggleTag($event.detail.checked)"
      >
        <span class="label">{{ label }}</span>
      </ion-toggle>
    } @else {
      <button
        type="button"
        class="color"
        [attr.aria-label]="'Change color of ' + name"
        [disabled]="disabled()"
        (click)="tags.changeColor(pref)"
      >
        <span class="badge" [attr.data-initial]="initial()"></span>
      </button>
      <button type="button" class="label q-cut" [disabled]="disabled()" (click)="showMenu()">
        {{ label }}
      </button>
      <ion-checkbox
        [attr.aria-label]="name"
        [checked]="pref.enabled"
        [disabled]="disabled()"
        (ionChange)="toggleTag($event.detail.checked)"
      />
    }
  `,
  styleUrl: './tag-row-component.css',
  host: {
    '[class.off]': '!tag().enabled',
    '[style.--tag-ground]': 'tag().bgcolor',
    '[style.--tag-text]': 'textColor()',
    '(press)': 'showMenu()',
  },
})
export class TagRowComponent {
  readonly tag = input.required<TagPref>();
  readonly kind = input.required<'switch' | 'custom' | 'format'>();
  readonly disabled = input(false, { transform: booleanAttribute });

  protected readonly tags = inject(DeckTagsService);
  private readonly auth = inject(AuthService);

  /**
   * Spreading splits the name by code points, so a leading emoji isn't cut in half as `name[0]`
   * would do. 'elf' gives 'E'; an empty name gives undefined, which leaves the attribute off.
   */
  protected readonly initial = computed(() => [...this.tag().name][0]?.toUpperCase());
  protected readonly textColor = computed(() =>
    readableTextColor(this.tag().color, this.tag().bgcolor),
  );

  /**
   * Both a press on the row and a click on the label lead here, and one gesture can raise both,
   * hence the wrapper.
   */
  protected readonly showMenu = oncePerPress(() => {
    // The disabled buttons don't stop a press on the host, so the state has to be checked here
    // too.
    if (this.disabled() || this.kind() === 'switch') return;
    void this.tags.showTagMenu(this.tag(), { readonly: this.kind() === 'format' });
  });

  protected async toggleTag(enabled: boolean): Promise<void> {
    // Read before the wait, so the change applies to the tag that was toggled even if the row has
    // been given another one since.
    const tag = this.tag();
    // An event that only repeats the tag's present state is no change by the user.
    if (enabled === tag.enabled) return;
    await this.auth.ready();
    this.tags.enable(tag, enabled);
  }
}
