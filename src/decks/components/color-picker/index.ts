export * from './color-picker-service';
export * from './modal-color-picker-component';
export * from './tag-colors';
