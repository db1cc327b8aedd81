/*
 * Derives how the picture of a card is shown and runs the hint about the full view. The
 * preferences choose between the whole card and its art, while the shared card detail supplies the
 * face number from which flipping and rotation follow. A timer and an effect tie the hint to
 * whether the picture is in view.
 */
import { Component, computed, effect, inject, input, untracked, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  alertCircle,
  brushOutline,
  contract,
  expand,
  eyeOffOutline,
  eyeOutline,
  swapHorizontal,
} from 'ionicons/icons';
import { CardImgComponent, CardViewerService } from '#cards/components';
import { type Card, hasImages, isAlpha, isMultiFaced, isRotatable } from '#cards/core';
import { PreferencesService } from '#core';
import { DayPipe, FlipperComponent, HintsService, ScopedTimer, TooltipDirective } from '#ui';
import { CardDetail } from '../card-detail';
import { CardAnnotationComponent } from './card-annotation-component';
import { ContentWarning } from './content-warning';

/**
 * Showing and dismissing the hint must use the same key, or a dismissal would not count for the
 * hint shown here.
 */
const FULL_VIEW_HINT = 'cards_view_full_img_0';
const HINT_DELAY = 2500;

/** The printing shown, whole or as its art alone, with its artist and the notes on the card. */
@Component({
  selector: 'qv-card-picture',
  imports: [
    CardAnnotationComponent,
    CardImgComponent,
    DayPipe,
    FlipperComponent,
    IonButton,
    IonIcon,
    TooltipDirective,
  ],
  templateUrl: './card-picture-component.html',
  styleUrls: ['../section.css', './card-picture-component.css'],
  host: { '[class.full]': 'isFull()', '[class.alpha]': 'isAlpha()' },
})
export class CardPictureComponent {
  private readonly preferences = inject(PreferencesService);
  private readonly viewer = inject(CardViewerService);
  private readonly hints = inject(HintsService);
  protected readonly detail = inject(CardDetail);
  protected readonly cover = inject(ContentWarning);

  readonly card = input.required<Card>();
  readonly isInView = input(true);

  private readonly hint = viewChild(TooltipDirective);

  protected readonly isFull = computed(
    () => !!this.preferences.preferences().filters.cards.showFullCard,
  );
  /**
   * Also the key under which hasBack looks for an image, so its values have to match those of
   * image_uris.
   */
  protected readonly size = computed(() => (this.isFull() ? 'normal' : 'art_crop'));
  protected readonly isAlpha = computed(() => isAlpha(this.card()));
  protected readonly isMultiFaced = computed(() => isMultiFaced(this.card()));
  protected readonly hasFront = computed(() => hasImages(this.card(), { face: 0 }));
  /**
   * Looks for the second face in the size now in use, so the answer can change when the user
   * switches between whole card and art. A card without faces, or whose second face has no images
   * of its own, gives false.
   */
  protected readonly hasBack = computed(
    () => !!this.card().card_faces?.[1]?.image_uris?.[this.size()],
  );
  /**
   * Face number 1 alone isn't enough: without a back image to turn to, the front stays up.
   */
  protected readonly isFlipped = computed(() => this.hasBack() && this.detail.faceNumber() === 1);
  /**
   * Unlike isFlipped, this asks for no back image, as a turn needs just the image already there.
   */
  protected readonly isRotated = computed(
    () => isRotatable(this.card()) && this.detail.faceNumber() === 1,
  );

  constructor() {
    addIcons({
      alertCircle,
      brushOutline,
      contract,
      expand,
      eyeOffOutline,
      eyeOutline,
      swapHorizontal,
    });
    // The wait is ours, so that a page closed or scrolled meanwhile uses up none of the hint's showings.
    new ScopedTimer().start(HINT_DELAY, () => {
      // Both are read when the wait ends and not when it starts. If the template has no tooltip by
      // then, or the picture is out of view, nothing is shown.
      const hint = this.hint();
      if (hint && this.isInView()) void this.hints.showTooltip(FULL_VIEW_HINT, hint);
    });
    // A tooltip doesn't follow its switch when that scrolls away.
    effect(() => {
      // Reading the hint untracked makes the effect depend on isInView alone, so it doesn't run
      // again because the tooltip directive appears or goes.
      if (!this.isInView()) untracked(() => this.hint()?.removeTooltip());
    });
  }

  protected async viewFullImage(event: Event): Promise<void> {
    // The halves of a split card share the image of the first.
    const face = this.isFlipped() ? 1 : 0;
    await this.viewer.viewFullImage(this.card(), { event, face, showDetails: false });
  }

  protected toggleViewFullImg(event: Event): void {
    // Otherwise a click handler on an enclosing element would run as well as the switch.
    event.stopPropagation();
    // Nothing is set locally: isFull, size and hasBack follow once the preference itself has
    // changed.
    void this.preferences.updatePreference('filters.cards.showFullCard', !this.isFull());
  }

  protected dismissHint(): Promise<void> {
    return this.hints.dismiss(FULL_VIEW_HINT);
  }
}
