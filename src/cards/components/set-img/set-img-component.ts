/*
 * Draws a set's symbol as vector nodes inside a span whose class names the rarity. Input changes
 * settle `href`; an effect that watches it and the span loads the picture and puts it in by hand,
 * outside the template. A failure feeds the generic symbol's address back into `href`, which sends
 * it through the same effect.
 */
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  type OnChanges,
  output,
  signal,
  type SimpleChanges,
  viewChild,
} from '@angular/core';
import type { Nil } from '#util';
import { CARD_ASSETS } from '../shared';
import { setImgUrl, SetImgUrlPipe } from './set-img-url-pipe';
import { VectorPictures } from './vector-pictures';

const RARITIES = ['common', 'uncommon', 'rare', 'mythic', 'special'];

/**
 * "M" and "Mythic" both give `mythic`, while "Bonus" matches nothing and gives `na`. The first
 * letters in the list must stay distinct, or the earlier name takes the letter.
 */
function rarityOf(value: string): string {
  const name = value.toLowerCase();
  return RARITIES.find((rarity) => rarity === name || rarity[0] === name) ?? 'na';
}

/** A set's symbol in the colour of a rarity. */
@Component({
  selector: 'qv-set-img',
  template: `
    @if (href() || fallbackImage()) {
      <span
        #area
        draggable="false"
        [class]="'set-img ' + tint()"
        [class.set-img--loaded]="isLoaded()"
        [class.set-img--error]="hasFailed()"
        [attr.role]="title() && 'img'"
        [attr.title]="title()"
      ></span>
    }
  `,
  styleUrl: './set-img-component.css',
  host: { '[style.width.px]': 'pixels()', '[style.height.px]': 'pixels()' },
})
export class SetImgComponent implements OnChanges {
  private readonly pictures = inject(VectorPictures);

  readonly code = input<string | Nil>();
  readonly url = input<string | Nil>();
  /** A rarity or its first letter. */
  readonly rarity = input<string | Nil>();
  readonly size = input<number | string | Nil>();
  /** Whether a generic symbol stands in for one that can't be loaded. */
  readonly fallbackImage = input(true, { transform: booleanAttribute });

  readonly imageDidLoad = output();
  readonly imageError = output();

  private readonly area = viewChild<ElementRef<HTMLElement>>('area');
  protected readonly href = signal<string | Nil>(null);
  protected readonly isLoaded = signal(false);
  protected readonly hasFailed = signal(false);
  /**
   * Zero, an empty value and text such as "12px" all give 20, since `Number` makes 0 or NaN of
   * them.
   */
  protected readonly pixels = computed(() => Number(this.size()) || 20);
  protected readonly tint = linkedSignal<string | Nil, string>({
    source: this.rarity,
    // A rarity that is emptied later keeps the last colour; `common` holds only until the first
    // one arrives.
    computation: (rarity, previous) => (rarity ? rarityOf(rarity) : (previous?.value ?? 'common')),
  });
  protected readonly title = computed(() =>
    this.code() ? `${this.code()} (${this.tint().charAt(0).toUpperCase()})` : null,
  );

  constructor() {
    effect((onCleanup) => {
      const area = this.area()?.nativeElement;
      const href = this.href();
      if (!area || !href) return area?.replaceChildren();

      // Cleanup runs when `href` or the span changes and marks the running download as unwanted.
      // Without it, a slow first symbol could overwrite the one requested after it.
      let wanted = true;
      onCleanup(() => (wanted = false));
      this.pictures.load(href).then(
        (picture) => wanted && this.loaded(area, picture),
        () => wanted && this.error(area),
      );
    });
  }

  /** Of `code` and `url`, the one that was set last holds. */
  ngOnChanges(changes: SimpleChanges): void {
    for (const name of Object.keys(changes)) {
      // An empty code leaves `href` as it is, while an empty url clears it.
      if (name === 'code' && this.code()) this.href.set(setImgUrl(this.code()));
      if (name === 'url') this.href.set(this.url());
    }
  }

  private loaded(area: HTMLElement, picture: Node): void {
    area.replaceChildren(picture);
    this.isLoaded.set(true);
    this.hasFailed.set(false);
    this.imageDidLoad.emit();
  }

  private error(area: HTMLElement): void {
    area.replaceChildren();
    this.isLoaded.set(false);
    this.hasFailed.set(true);
    // If the generic symbol itself fails, this sets the value `href` already has. An unchanged
    // signal does not rerun the effect, so there is no endless retry.
    if (this.fallbackImage()) this.href.set(CARD_ASSETS.setSymbol);
    this.imageError.emit();
  }
}

export const SetImgModule = [SetImgComponent, SetImgUrlPipe] as const;
