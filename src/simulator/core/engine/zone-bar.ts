import { isCurrentCommander } from '#decks/core';
import type { ReducedDeck, SimulatorZoneConfig } from '../records';

const iconSrc = (zone: string) => `assets/img/simulator-icons/zone-${zone}.svg`;

/** The zone bar for a deck. It ends with the command zone if there is a commander. */
export function zoneBarOf(deck: ReducedDeck | undefined): SimulatorZoneConfig[] {
  const layout = 'grid';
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
    deck?.command?.some((card) => isCurrentCommander(deck, card))
      ? { zone: 'command', name: 'Command', layout, icon: 'trophy-outline' }
      : { zone: 'sideboard', name: 'Sideboard', layout, icon: 'swap-horizontal' },
  ];
}
