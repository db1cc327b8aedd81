export * from './card-synergy-list-item-component';
export * from './synergy-query-service';
