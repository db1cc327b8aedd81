const state = {
  life: 20,
  commanderDmg: [0, 0],
  infect: 0,
  energy: 0,
  storm: 0,
  initiative: false,
  monarch: false,
  cityBless: false,
};
const player = { active: false, color: { random: true }, history: [state], removed: false, state };

/** A game of two as the first version of the life counter stored it. Fields of later ones stay out. */
export const EARLIER_GAME = {
  id: '6500fdfb-80da-488d-958d-e202496404b2',
  numPlayers: 2,
  startingLife: 20,
  pickFirstPlayer: false,
  commanderDamage: false,
  players: [
    { ...player, id: '6674a5a4-c758-408f-9e6a-8be98dc6fcc0' },
    { ...player, id: '8f94f481-f33c-4458-bd0d-9cfee15c908f' },
  ],
};
