import { readableTextColor } from '#ui';
import type { LifeCounterPlayer } from './records';

/** A player's colours as the custom properties that the life counter's styles read. */
export function colorStyleOf(player: LifeCounterPlayer | undefined): Record<string, string> {
  const { color = '#F2F2F2', bgcolor = '#333333' } = player?.color ?? {};
  const showsOnBlack = readableTextColor(bgcolor, '#000000') === bgcolor;
  return {
    '--player-ground': bgcolor,
    '--player-text': readableTextColor(color, bgcolor),
    '--player-on-black': showsOnBlack ? bgcolor : `color-mix(in srgb, ${bgcolor} 60%, white)`,
  };
}
