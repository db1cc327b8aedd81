export * from './action-cancelled-error';
export * from './action-menu-service';
export * from './action-sheet-helper';
export * from './alert-helper';
export * from './overlay-factory';
export * from './prompt-options';
export * from './refresher-helper';
export * from './undo-toast-service';
