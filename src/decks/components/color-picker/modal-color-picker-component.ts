/*
 * Shows a grid of colour pairs and closes its modal with the chosen one. The options are injected
 * once, and the offered pairs and those open to "Random" are derived from them when the component
 * is created. A tap on a swatch only changes the selection signal, which marks the swatch and
 * enables "Continue"; "Continue" then dismisses with that pair. "Random" picks and dismisses in
 * one step, and the close button dismisses without a pair.
 */
import { Component, computed, inject, InjectionToken, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { arrowForward, checkmarkCircle, close, radioButtonOff } from 'ionicons/icons';
import { ModalAwareDirective } from '#shell/services';
import { readableTextColor } from '#ui';
import type { Nil } from '#util';
import { type ColorPair, isSameColor, TAG_COLORS } from './tag-colors';

export interface ColorPickerOptions {
  /** The pairs to offer. Defaults to `TAG_COLORS`. */
  colors?: readonly ColorPair[] | Nil;
  title?: string;
  submitText?: string;
  /** The pairs that "Random" must not pick. */
  excludeRandomColors?: readonly (Partial<ColorPair> | Nil)[] | Nil;
  /**
   * The pair selected at the start. It need not be among the offered ones, and is returned
   * unchanged if the user just continues.
   */
  selectedColor?: ColorPair | Nil;
}

export const COLOR_PICKER_OPTIONS = new InjectionToken<ColorPickerOptions>('COLOR_PICKER_OPTIONS', {
  // Without a provider the options are empty, so each one falls back to its default.
  factory: () => ({}),
});

/** A palette of colour pairs to choose from. `ColorPickerService` opens it. */
@Component({
  selector: 'qv-modal-color-picker',
  imports: [IonButton, IonButtons, IonContent, IonFooter, IonHeader, IonIcon, IonTitle, IonToolbar],
  template: `
    <ion-header role="none">
      <ion-toolbar>
        <ion-buttons slot="start">
          <ion-button aria-label="Close" (click)="dismiss()">
            <ion-icon slot="icon-only" name="close" aria-hidden="true" />
          </ion-button>
        </ion-buttons>
        <ion-title role="heading" aria-level="2">{{ options.title ?? 'Choose a color' }}</ion-title>
        @if (randomColors.length) {
          <ion-buttons slot="end">
            <ion-button (click)="selectRandomColor()">Random</ion-button>
          </ion-buttons>
        }
      </ion-toolbar>
    </ion-header>
    <ion-content role="none">
      <div class="swatches">
        @for (pair of colors; track $index) {
          <button
            type="button"
            [attr.aria-label]="'Color ' + ($index + 1)"
            [attr.aria-pressed]="isSelectedColor(pair)"
            [style.color]="readable(pair.color, pair.bgcolor)"
            [style.background-color]="pair.bgcolor"
            (click)="selectedColor.set(pair)"
          >
            <ion-icon
              aria-hidden="true"
              [name]="isSelectedColor(pair) ? 'checkmark-circle' : 'radio-button-off'"
            />
          </button>
        }
      </div>
    </ion-content>
    <ion-footer role="none">
      <ion-toolbar>
        <ion-button expand="block" [disabled]="!hasColor()" (click)="dismiss(selectedColor())">
          {{ options.submitText ?? 'Continue' }}
          <ion-icon slot="end" name="arrow-forward" aria-hidden="true" />
        </ion-button>
      </ion-toolbar>
    </ion-footer>
  `,
  styles: `
    .swatches {
      display: grid;
      grid-template-columns: repeat(4, minmax(0, 96px));
      justify-content: center;
      gap: var(--q-3);
      padding: var(--q-4);
    }
    button {
      display: grid;
      place-items: center;
      aspect-ratio: 1;
      border-radius: var(--q-round-l);
      box-shadow: inset 0 0 0 1px var(--q-line);
      font-size: 28px;
    }
    button[aria-pressed='true'] {
      box-shadow: var(--q-focus);
    }
    ion-footer ion-button {
      margin: var(--q-2);
    }
  `,
})
export class ModalColorPickerComponent extends ModalAwareDirective {
  protected readonly options = inject(COLOR_PICKER_OPTIONS);
  /**
   * An empty list falls back to the palette too, so the grid has swatches in any case. This field
   * has to stand after `options` and before `randomColors`, since initializers run in order.
   */
  protected readonly colors = this.options.colors?.length ? this.options.colors : TAG_COLORS;
  /**
   * Both colours must match exactly for a pair to be left out; an excluded entry that is nil or
   * lacks a colour matches nothing. If no pair is left, the template hides "Random".
   */
  protected readonly randomColors = this.colors.filter(
    (pair) => !this.options.excludeRandomColors?.some((other) => isSameColor(pair, other)),
  );
  protected readonly selectedColor = signal(this.options.selectedColor);
  protected readonly hasColor = computed(() => !!this.selectedColor());
  /**
   * A template reaches only members of its class, so the imported function is exposed here.
   */
  protected readonly readable = readableTextColor;

  constructor() {
    super();
    // The template refers to these icons by name, so they have to be registered before it is
    // drawn.
    addIcons({ arrowForward, checkmarkCircle, close, radioButtonOff });
  }

  protected isSelectedColor(pair: ColorPair): boolean {
    return isSameColor(pair, this.selectedColor());
  }

  protected selectRandomColor(): void {
    // `Math.random()` stays below 1, so the index stays below the length: with 16 pairs, 0.99
    // gives 15. An empty list would give undefined, but then there is no button to call this.
    const pair = this.randomColors[Math.floor(Math.random() * this.randomColors.length)];
    this.selectedColor.set(pair);
    // The flag goes on a copy, because the pair itself can belong to the shared palette.
    void this.dismiss({ ...pair, random: true });
  }
}
