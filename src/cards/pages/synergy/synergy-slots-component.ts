/*
 * Derives what the template shows from the signals of the shared SynergyDraft: one tile for each
 * possible slot, and the colour and name of the score. It keeps no state of its own, so a change
 * to the draft is enough to redraw the tiles.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, flame, pencil, snow, trash } from 'ionicons/icons';
import { CardImgComponent } from '#cards/components';
import {
  getNextActiveSlot,
  getRatingColor,
  getRatingName,
  isSlotClickable,
  MAX_RATING,
  MAX_SLOTS,
  MIN_RATING,
} from './slot-rules';
import { SynergyDraft } from './synergy-draft';

/** The cards of the rating as tiles, and the slider of its score. */
@Component({
  selector: 'app-synergy-slots',
  imports: [CardImgComponent, IonButton, IonIcon],
  templateUrl: './synergy-slots-component.html',
  styleUrl: './synergy-slots-component.css',
})
export class SynergySlotsComponent {
  protected readonly draft = inject(SynergyDraft);
  protected readonly minRating = MIN_RATING;
  protected readonly maxRating = MAX_RATING;

  protected readonly color = computed(() => getRatingColor(this.draft.rating()));
  protected readonly ratingName = computed(() => getRatingName(this.draft.rating()));
  protected readonly tiles = computed(() => {
    const slots = this.draft.slots();
    // The length is fixed, so slots without a card get a tile too.
    return Array.from({ length: MAX_SLOTS }, (_, index) => {
      const card = slots[index];
      const isActive = index === this.draft.activeSlot();
      // Only the first slot can be locked, and a locked one stays disabled whatever
      // isSlotClickable says.
      const isLocked = index === 0 && this.draft.disableFirst();
      // The plus marks the one empty slot that is next in turn. An active slot shows its own icon
      // instead: trash if it holds a card, else pencil.
      const idleIcon = !card && index === getNextActiveSlot(slots) ? 'add' : null;
      const name = card?.name ?? `Empty slot ${index + 1}`;
      return {
        card,
        isActive,
        isEnabled: !isLocked && isSlotClickable(slots, index),
        icon: isActive ? (card ? 'trash' : 'pencil') : idleIcon,
        label: isActive && card ? `Remove ${name}` : name,
      };
    });
  });

  constructor() {
    addIcons({ add, flame, pencil, snow, trash });
  }
}
