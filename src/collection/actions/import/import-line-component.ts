/*
 * Draws one line of the import preview, as text, icon and details that are all computed from the
 * line it is given. A correction replaces the line with a new object, so everything here follows
 * without further calls. The status comes from the same function that the filters and counts use.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircle, checkmark, informationCircleOutline } from 'ionicons/icons';
import { CardIndicatorsComponent, SetImgComponent } from '#cards/components';
import { type CardDetails, CurrencyService } from '#cards/core';
import { CardListImporter } from '#decks/core';
import { formatDayAs, TitleCasePipe } from '#ui';
import { getLineStatus, type PreviewLine } from './import-lines';

const MAX_DETAIL_LENGTH = 20;
const titleCase = (text: string) => new TitleCasePipe().transform(text);

/** One line of an import's preview: what was written, and which card it became. */
@Component({
  selector: 'qv-import-line',
  imports: [CardIndicatorsComponent, IonIcon, SetImgComponent],
  templateUrl: './import-line-component.html',
  styleUrls: ['./import-columns.css', './import-line-component.css'],
})
export class ImportLineComponent {
  readonly line = input.required<PreviewLine>();

  private readonly currency = inject(CurrencyService);
  /**
   * Undefined until the first currency code arrives. Because details reads it inside a computed,
   * prices are formatted anew when the code changes.
   */
  private readonly currencyCode = toSignal(this.currency.getCurrencyCode$());
  private readonly importer = inject(CardListImporter);

  protected readonly status = computed(() => getLineStatus(this.line()));
  protected readonly source = computed(() => {
    const { number, text } = this.line();
    return (number ? `${number}. ` : '') + JSON.stringify(text);
  });
  protected readonly icon = computed(() => {
    const line = this.line();
    const isNote = this.status() === 'ignored' || this.importer.isLineIgnored(line);
    // A corrected line keeps its written text, so a heading that was given a card may still pass
    // the test above. Checking original lets it show the checkmark of that card.
    if (isNote && !line.original) return 'information-circle-outline';
    return line.card ? 'checkmark' : 'alert-circle';
  });
  protected readonly details = computed(() => {
    const { detailed, parsed } = this.line();
    if (!detailed || !parsed || this.status() === 'ignored') return '';
    return describeDetails(parsed.details, (price) =>
      this.currency.formatPrice(this.currencyCode(), price),
    );
  });

  constructor() {
    addIcons({ alertCircle, checkmark, informationCircleOutline });
  }
}

/** "Added: Jan 05, 2024  |  Price Acquired: $1.50". */
function describeDetails(details: CardDetails, formatPrice: (price: number) => string): string {
  // Only null and undefined are dropped here, so a price of 0 is still shown. Sorting by key keeps
  // the order the same whatever order the parser filled the fields in.
  const pieces = Object.entries(details)
    .filter(([key, value]) => key !== 'finish' && value != null)
    .sort(([a], [b]) => a.localeCompare(b))
    .map(([key, value]) => {
      if (key === 'added') return `Added: ${formatDayAs(details.added, 'MMM dd, y')}`;
      // Every number among the details is taken for a price. A new numeric field that isn't one
      // would need a case of its own, as the date has.
      const text = typeof value === 'number' ? formatPrice(value) : titleCase(String(value));
      const cut = text.length > MAX_DETAIL_LENGTH ? `${text.slice(0, MAX_DETAIL_LENGTH)}...` : text;
      // A space goes between a small letter and the capital after it: priceAcquired becomes price
      // Acquired, then Price Acquired.
      return `${titleCase(key.replace(/([a-z])([A-Z])/g, '$1 $2'))}: ${cut}`;
    });
  // Non-breaking spaces, because HTML would collapse a run of ordinary ones into one.
  return pieces.join('\u00A0\u00A0|\u00A0\u00A0');
}
