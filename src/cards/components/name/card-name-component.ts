import { booleanAttribute, Component, computed, input, linkedSignal } from '@angular/core';
import {
  type CardLike,
  type CardNameOptions,
  getName,
  getNameDisambiguation,
  getNamePrimary,
} from '#cards/core';
import type { Nil } from '#util';
import { finishNote } from './spoken-name';

export type CardNameMode = NonNullable<CardNameOptions['mode']>;

/** A card's name in running text, in the face that names have. */
@Component({
  selector: 'qv-card-name',
  template: `
    <span [textContent]="text() || names().primary"></span>
    @if (!text() && names().second; as second) {
      <i [textContent]="' [' + second + ']'"></i>
    }
    @if (!text() && finish(); as finish) {
      <span class="q-screen-reader" [textContent]="finish"></span>
    }
  `,
  styles: `
    :host {
      position: relative;
      color: var(--card-name-color, var(--q-name));
      font-family: var(--q-font-name);
      font-weight: var(--q-weight-name);
    }
    i {
      color: var(--q-text-3);
    }
  `,
})
export class CardNameComponent {
  readonly card = input<CardLike | Nil>();
  readonly display = input<CardNameMode | Nil>('default');
  /** Shows only the first half of a name with two. */
  readonly shorten = input(false, { transform: booleanAttribute });
  /** Shown instead of the name. */
  readonly text = input<string | Nil>();

  /** The name stays while a card is being replaced, so that the line does not flicker. */
  private readonly lastCard = linkedSignal<CardLike | Nil, CardLike | Nil>({
    source: this.card,
    computation: (card, previous) => card ?? previous?.value,
  });

  protected readonly finish = computed(() => finishNote(this.lastCard()));
  protected readonly names = computed(() => {
    const options = { mode: this.display() ?? 'default' };
    const write = (name: string | null) => getName(name, { shorten: this.shorten() }).trim();
    const second = getNameDisambiguation(this.lastCard(), options);
    return {
      primary: write(getNamePrimary(this.lastCard(), options)),
      second: second && write(second),
    };
  });
}

export const CardNameModule = [CardNameComponent] as const;
