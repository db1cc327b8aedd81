export * from './lists/tournament-pairings-list-component';
export * from './lists/tournament-player-list-component';
export * from './lists/tournament-standings-list-component';
export * from './timer';
