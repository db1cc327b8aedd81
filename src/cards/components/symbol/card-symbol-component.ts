import {
  booleanAttribute,
  Component,
  computed,
  input,
  type OnChanges,
  signal,
  type SimpleChanges,
} from '@angular/core';
import type { Nil } from '#util';
import { CARD_SIGNS } from './card-signs';
import { type CardSymbolPart, cleanColor, textToSymbols } from './text-to-symbols';

type Codes = string | readonly (string | Nil)[] | Nil;

function codesToSymbols(codes: Codes): CardSymbolPart[] | null {
  const given = [codes].flat().filter(Boolean);
  return textToSymbols(given.map((code) => `{${code}}`).join(''));
}

/** Draws a text such as "{T}: Add {G}.", or a list of colours, with the game's symbols. */
@Component({
  selector: 'qv-card-symbol',
  templateUrl: './card-symbol-component.html',
  styleUrl: './card-symbol-component.css',
})
export class CardSymbolComponent implements OnChanges {
  readonly interpolate = input<string | Nil>();
  readonly colors = input<Codes>();
  /** Drawn while there is nothing else. */
  readonly default = input<Codes>();
  /** The symbol's size in pixels. Defaults to the size of the surrounding text. */
  readonly size = input<number | string | Nil>();
  readonly wrap = input(false, { transform: booleanAttribute });

  readonly textToSymbols = textToSymbols;
  readonly cleanColor = cleanColor;

  private readonly value = signal<CardSymbolPart[] | null>(null);
  protected readonly parts = computed(() => this.value() ?? codesToSymbols(this.default()));
  protected readonly pixels = computed(() => Number(this.size()) || null);
  protected readonly signs = CARD_SIGNS;

  /** Of `interpolate` and `colors`, the one that was set last holds. */
  ngOnChanges(changes: SimpleChanges): void {
    for (const name of Object.keys(changes)) {
      if (name === 'interpolate') this.value.set(textToSymbols(this.interpolate()));
      if (name === 'colors') this.value.set(codesToSymbols(this.colors()));
    }
  }
}

export const CardSymbolModule = [CardSymbolComponent] as const;
