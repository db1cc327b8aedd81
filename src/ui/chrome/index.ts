export * from './dom-ref-service';
export * from './empty-state-component';
export * from './loading-spinner-component';
export * from './loading-spinner-module';
export * from './notification-block-component';
export * from './segment-manager-service';
export * from './request-failed-component';
export * from './loaded';
