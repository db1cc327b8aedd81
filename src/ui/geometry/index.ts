export * from './is-element-or-ancestor-fixed';
export * from './place-box';
export * from './placement-rules';
export * from './tour-document-service';
export * from './tour-event-listener-service';
export * from './reshape-box';
