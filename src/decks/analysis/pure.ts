export * from './figures/distribution';
export * from './figures/mana-counts';
