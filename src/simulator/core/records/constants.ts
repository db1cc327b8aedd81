export const ZONES = {
  HAND: 'hand',
  BATTLEFIELD: 'battlefield',
  GRAVEYARD: 'graveyard',
  EXILE: 'exile',
  LIBRARY: 'library',
  STACK: 'stack',
  SIDEBOARD: 'sideboard',
  COMMAND: 'command',
  OTHER: 'other',
  CONTROLLED: 'controlled',
} as const;
export type SimulatorZone = (typeof ZONES)[keyof typeof ZONES];

type Zones = readonly SimulatorZone[];
export const PUBLIC_ZONES: Zones = ['battlefield', 'command', 'exile', 'graveyard', 'stack'];
export const HIDDEN_ZONES: Zones = ['hand', 'library', 'sideboard'];
export const UTILITY_ZONES: Zones = ['other', 'controlled'];
export const ALL_ZONES: Zones = [...PUBLIC_ZONES, ...HIDDEN_ZONES, ...UTILITY_ZONES];

/** The view once the opening hand is kept. */
export const INITIAL_ZONE = 'battlefield';
export const STARTING_HAND_SIZE = 7;
export const SIMULATION_MAX_PARTICIPANTS = 4;
/** How many copies of a card are dealt or made at once. A mistyped quantity would stall the page. */
export const MAX_COPIES = 250;

/** The rows of the battlefield. */
export const ROLES = { INTERACTIVE: 'interactive', MANA: 'mana', REFERENCE: 'reference' } as const;
export type SimulatorRole = (typeof ROLES)[keyof typeof ROLES];

export function isRole(value: unknown): value is SimulatorRole {
  return Object.values<unknown>(ROLES).includes(value);
}

export const ZONE_TARGETS = { BOTTOM: 'bottom', TOP: 'top' } as const;
export type ZoneTarget = (typeof ZONE_TARGETS)[keyof typeof ZONE_TARGETS];

/** The operations that undo steps and log lines are recognised by. */
export const OPS = {
  GAMESTART: 'gamestart',
  LIFE_CHANGED: 'life',
  MULLIGAN: 'mulligan',
  MULLIGAN_KEEP: 'keep_hand',
  PRIORITY_PASS: 'priority_pass',
} as const;

export const PHASES = {
  UNTAP: 'untap',
  UPKEEP: 'upkeep',
  DRAW: 'draw',
  PRE_MAIN: 'precombat main',
  COMBAT: 'combat',
  POST_MAIN: 'postcombat main',
  END: 'end',
} as const;
export type SimulatorPhase = (typeof PHASES)[keyof typeof PHASES];

export const SIMULATOR_PHASE_ORDER: readonly SimulatorPhase[] = Object.values(PHASES);

export const SIMULATOR_PHASE_LABELS: Record<SimulatorPhase, { short: string }> = {
  untap: { short: 'UNTAP' },
  upkeep: { short: 'UPKEEP' },
  draw: { short: 'DRAW' },
  'precombat main': { short: 'MAIN 1' },
  combat: { short: 'COMBAT' },
  'postcombat main': { short: 'MAIN 2' },
  end: { short: 'END' },
};
