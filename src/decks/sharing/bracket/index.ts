export * from './deck-command-bracket-picker-component';
