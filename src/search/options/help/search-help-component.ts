/*
 * Turns the table of help categories into the shape that the template draws. All of it happens
 * once, in the field initializer: the categories are sorted by title, descriptions are cut into
 * paragraphs and queries into terms.
 */
import { Component } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  calculatorOutline,
  colorPaletteOutline,
  colorWandOutline,
  copyOutline,
  fingerPrintOutline,
  fitnessOutline,
  flaskOutline,
  listOutline,
  newspaperOutline,
  shieldOutline,
} from 'ionicons/icons';
import { MarkdownPipe } from '#ui';
import { Sort, Strings } from '#util';
import { SEARCH_HELP_ITEMS } from './search-help-items';

/** Teaches the query language by example. */
@Component({
  selector: 'app-search-help',
  imports: [IonBadge, IonIcon, MarkdownPipe],
  templateUrl: './search-help-component.html',
  styleUrl: './search-help-component.css',
})
export class SearchHelpComponent {
  protected readonly categories = Sort.asc(
    Object.entries(SEARCH_HELP_ITEMS),
    ([title]) => title,
  ).map(([title, { description, items, ...category }]) => ({
    ...category,
    title,
    paragraphs: description.split('\n'),
    examples: items.map((item) => ({ ...item, queries: item.key.map(termsOf) })),
  }));

  constructor() {
    // Registers under kebab-case names, so `flaskOutline` serves the category whose icon is
    // 'flask-outline'. An icon named in the table but absent here would not be drawn.
    addIcons({
      calculatorOutline,
      colorPaletteOutline,
      colorWandOutline,
      copyOutline,
      fingerPrintOutline,
      fitnessOutline,
      flaskOutline,
      listOutline,
      newspaperOutline,
      shieldOutline,
    });
  }
}

/**
 * Cuts 'c:r c:g' into two chips, while the quoted 'o:"mill three"' stays one. A term that is only
 * a plus sign is dropped.
 */
function termsOf(query: string): string[] {
  return Strings.splitQuoted(query).filter((term) => term !== '+');
}
