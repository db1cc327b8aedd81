export * from './segments/match-rules';
