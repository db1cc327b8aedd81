export * from './column-grid';
export * from './column-size-service';
export * from './detail-placement';
export * from './master-detail-component';
export * from './master-detail-page';
