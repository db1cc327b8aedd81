export * from './overview/archetype-rows';
