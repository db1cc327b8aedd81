/*
 * Puts the life counter's modes into words for the settings menu and the start page. The full
 * sentence joins link, display and layout; the brief one leaves the display out.
 */
import type { LifeCounterModes } from '../game/records';

/**
 * Typed with plain string keys, so a mode without an entry gives undefined, which the lookups
 * below turn into an empty text.
 */
const LINK_WORDS: Record<string, string> = { life: 'LINKED to life totals', none: 'UNLINKED' };
const DISPLAY_WORDS: Record<string, string> = {
  always: 'will ALWAYS be displayed',
  auto: 'will be displayed as appropriate for the selected game mode',
  'on-demand': 'will be displayed once dealt (long-press to set)',
};

export function gestureOf(layout: LifeCounterModes['controlLayout']): string {
  return layout === 'vertical' ? 'UP / DOWN' : 'RIGHT / LEFT';
}

function getCommanderDamageLinkMode(modes: LifeCounterModes): string {
  return LINK_WORDS[modes.commanderDamageLinked] ?? '';
}

function getCommanderDamageMode(modes: LifeCounterModes): string {
  return DISPLAY_WORDS[modes.commanderDamage] ?? '';
}

function getLayoutMode(modes: LifeCounterModes): string {
  return `Controls are ${gestureOf(modes.controlLayout)}`;
}

/**
 * With "life", "always" and "vertical" this reads "Commander damage is LINKED to life totals and
 * will ALWAYS be displayed. Controls are UP / DOWN."
 */
export function getModesDescription(modes: LifeCounterModes): string {
  const [link, display] = [getCommanderDamageLinkMode(modes), getCommanderDamageMode(modes)];
  return `Commander damage is ${link} and ${display}. ${getLayoutMode(modes)}.`;
}

export function getModesDescriptionBrief(modes: LifeCounterModes): string {
  return `Commander damage is ${getCommanderDamageLinkMode(modes)}. ${getLayoutMode(modes)}.`;
}
