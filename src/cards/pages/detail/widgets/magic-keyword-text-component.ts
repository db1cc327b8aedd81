import {
  booleanAttribute,
  Component,
  computed,
  EventEmitter,
  inject,
  input,
  Output,
  output,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { catchError, EMPTY } from 'rxjs';
import { CardSymbolComponent } from '#cards/components';
import { RulesDataService } from '#cards/core';
import { TitleCasePipe, TooltipDirective } from '#ui';
import { DomEvents, type Nil } from '#util';
import { getRuleReferences, type KeywordWord, toKeywordWords } from './keyword-words';

export interface KeywordLink {
  /** The number of a rule, such as "702.19b". */
  link: string;
  word: KeywordWord;
}

/** A rules text with its symbols drawn and the terms of the glossary explained. */
@Component({
  selector: 'qv-magic-keyword-text',
  imports: [CardSymbolComponent, IonButton, TitleCasePipe, TooltipDirective],
  templateUrl: './magic-keyword-text-component.html',
  styleUrl: './magic-keyword-text-component.css',
  host: { class: 'qv-magic-keyword-text', '[class.qv-magic-keyword-text--animate]': 'animated()' },
})
export class MagicKeywordTextComponent {
  readonly text = input<string | Nil>();
  /** Texts inside which nothing is linked. */
  readonly exclude = input<readonly (string | Nil)[]>([]);
  /** Also links the terms whose definition only points to other entries. */
  readonly links = input(false, { transform: booleanAttribute });
  readonly tooltips = input(true, { transform: booleanAttribute });
  readonly animated = input(true, { transform: booleanAttribute });

  readonly keywordClicked = output<KeywordWord>();
  // An emitter, since the buttons of the rules are offered only where somebody listens.
  @Output() readonly keywordLinkClicked = new EventEmitter<KeywordLink>();

  // The text reads just as well without a glossary.
  private readonly glossary = toSignal(
    inject(RulesDataService).rulesGlossary$.pipe(catchError(() => EMPTY)),
  );

  protected readonly words = computed(() =>
    toKeywordWords(this.text() ?? '', this.glossary(), {
      exclude: this.exclude(),
      links: this.links(),
    }),
  );
  protected readonly getLinks = getRuleReferences;

  protected linkClicked(event: Event, link: KeywordLink, tooltip: TooltipDirective): void {
    tooltip.dismiss();
    DomEvents.stopPropagation(event);
    this.keywordLinkClicked.emit(link);
  }
}
