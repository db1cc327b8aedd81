import { AbilityEntries } from './card-sheet/ability-entries';
import { CardEntries } from './card-sheet/card-entries';
import { SimulatorCardActionsService } from './card-sheet/simulator-card-actions-service';
import { ZoneSearches } from './card-sheet/zone-searches';
import { DragObserver } from './grid/drag-observer';
import { PreviewPause } from './grid/preview-pause';
import { TableDecks } from './menus/table-decks';
import { TableMenus } from './menus/table-menus';
import { TableTokens } from './menus/table-tokens';
import { CardPlay } from './play/card-play';
import { ZoneEffects } from './play/zone-effects';
import { ZoneViews } from './play/zone-views';
import { GameReset } from './session/game-reset';
import { SideMenuHooks } from './session/side-menu-hooks';
import { TableLink } from './session/table-link';
import { TableOpener } from './session/table-opener';
import { TableSession } from './session/table-session';
import { TableStatus } from './table-status';
import { TableTurns } from './turns/table-turns';

/** The services that live and end with one table page. */
export const TABLE_PROVIDERS = [
  AbilityEntries,
  CardEntries,
  CardPlay,
  DragObserver,
  GameReset,
  PreviewPause,
  SideMenuHooks,
  SimulatorCardActionsService,
  TableDecks,
  TableLink,
  TableMenus,
  TableOpener,
  TableSession,
  TableStatus,
  TableTokens,
  TableTurns,
  ZoneEffects,
  ZoneSearches,
  ZoneViews,
];
