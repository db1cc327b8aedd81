export * from './detail-template';
export * from './frame-url';
export * from './frame-modules';
export * from './header';
export * from './master-detail';
export * from './modal-swipe-options';
