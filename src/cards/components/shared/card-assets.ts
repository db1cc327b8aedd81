/** Images that ship with the application. */
export const CARD_ASSETS = {
  logo: 'assets/img/logo-white-256.png',
  cardBack: 'assets/img/mtg_card_back_146x206.jpg',
  setSymbol: 'assets/img/mtg-set-symbol.svg',
  arenaLogo: 'assets/img/arena-logo.svg',
} as const;
