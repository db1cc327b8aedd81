import { CardSymbolComponent, PriceComponent } from '#cards/components';
import { WinningCardsListComponent } from './winning-cards-list-component';

/** What a page imports to show the most played cards. */
export const MetagamePagesModule = [WinningCardsListComponent] as const;

/** Mana symbols and prices in one import. */
export const MetagameCardsImportsModule = [CardSymbolComponent, PriceComponent] as const;
