export * from './back-button-event';
export * from './back-button-service';
export * from './overlays-service';
