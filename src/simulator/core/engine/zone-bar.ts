/*
 * Builds the zone bar as plain data, without touching the game. `initZones` publishes the result,
 * and `getViewIndex` and `setViewIndex` count positions in it, so the order of the entries
 * matters.
 */
import { isCurrentCommander } from '#decks/core';
import type { ReducedDeck, SimulatorCard, SimulatorZoneConfig } from '../records';

const iconSrc = (zone: string) => `assets/img/simulator-icons/zone-${zone}.svg`;

/**
 * The zone bar for a deck. The command zone is there with a commander, in place of the sideboard,
 * or while cards lie in it.
 */
export function zoneBarOf(
  deck?: ReducedDeck,
  inCommand: readonly SimulatorCard[] = [],
): SimulatorZoneConfig[] {
  const layout = 'grid';
  // False without a deck, which then gets the sideboard.
  const hasCommander = !!deck?.command?.some((card) => isCurrentCommander(deck, card));
  const command = { zone: 'command', name: 'Command', layout, icon: 'trophy-outline' } as const;
  const sideboard = {
    zone: 'sideboard',
    name: 'Sideboard',
    layout,
    icon: 'swap-horizontal',
  } as const;
  // The first six positions are fixed. Cards in the command zone without a commander give both
  // extra zones: command at 6, sideboard at 7.
  return [
    { zone: 'hand', name: 'Hand', layout, iconSrc: iconSrc('hand') },
    { zone: 'battlefield', name: 'Battlefield', iconSrc: iconSrc('battlefield'), startingSize: 50 },
    { zone: 'library', name: 'Library', layout, icon: 'layers-outline', overlap: true },
    {
      zone: 'graveyard',
      name: 'Graveyard',
      layout,
      icon: 'skull-outline',
      iconSrc: iconSrc('graveyard'),
    },
    { zone: 'exile', name: 'Exile', layout, icon: 'close' },
    { zone: 'stack', name: 'Stack', layout, icon: 'list-outline' },
    ...(hasCommander || inCommand.length ? [command] : []),
    ...(hasCommander ? [] : [sideboard]),
  ];
}
