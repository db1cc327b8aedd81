/*
 * Prepares the current face's statistics and the card's tags for the template. Both are computed
 * from the page's shared detail service, so they follow a change of face or card without any
 * input. Two helper functions below do the shaping and hold no state.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { SetImgComponent } from '#cards/components';
import { type CardFace, type CardTag, flavorPieces } from '#cards/core';
import { NamedOutletService } from '#navigation';
import { NewlinesPipe, TitleCasePipe } from '#ui';
import { CardDetail } from '../card-detail';
import { ColorIndicatorComponent } from '../widgets/color-indicator-component';
import { MagicKeywordTextComponent } from '../widgets/magic-keyword-text-component';
import { WatermarkPipe } from '../widgets/watermark-pipe';

/** Shows the text of the current face, and the catalogue's tags. */
@Component({
  selector: 'qv-face-details',
  imports: [
    AsyncPipe,
    ColorIndicatorComponent,
    MagicKeywordTextComponent,
    NewlinesPipe,
    RouterLink,
    SetImgComponent,
    TitleCasePipe,
    WatermarkPipe,
  ],
  templateUrl: './face-details-component.html',
  styleUrl: './face-details-component.css',
})
export class FaceDetailsComponent {
  protected readonly detail = inject(CardDetail);
  protected readonly outlets = inject(NamedOutletService);
  protected readonly piecesOf = flavorPieces;

  /**
   * Without a face the empty object yields an empty list, so the template needs no special case.
   */
  protected readonly statistics = computed(() => statisticsOf(this.detail.face() ?? {}));
  /**
   * Only an explicit false hides a tag; one without the flag is shown.
   */
  protected readonly tags = computed(() => {
    const tags = this.detail.current()?.tags ?? [];
    return tags.filter(({ visible }) => visible !== false).map(withSearches);
  });
}

function statisticsOf({ type_line = '', power, toughness, loyalty, defense }: CardFace) {
  const statistics: { label?: string; value?: string }[] = [];
  // Both values must be present. A power of "0" is a non-empty string and passes, giving for
  // example "0 / 4".
  if (/creature|vehicle/i.test(type_line) && power && toughness) {
    statistics.push({ value: `${power} / ${toughness}` });
  }
  if (/planeswalker/i.test(type_line)) statistics.push({ label: 'Loyalty:', value: loyalty });
  if (/battle/i.test(type_line)) statistics.push({ label: 'Defense:', value: defense });
  // The back of a card that transforms into a planeswalker may have no loyalty of its own.
  return statistics.filter(({ value }) => value);
}

/**
 * A tag "ramp" in group "mana" gives the search `tag:"ramp" tg:"mana"`. Without a group, trimming
 * removes the space left at the end.
 */
function withSearches({ group, name }: CardTag) {
  const groupSearch = group ? `tg:"${group}"` : '';
  return { group, name, groupSearch, search: `tag:"${name}" ${groupSearch}`.trim() };
}
