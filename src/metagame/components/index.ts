export * from './metagame-modules';
export * from './sample-notice-component';
export * from './winning-cards-list-component';
export * from './joined-cards';
export * from './metagame-links';
