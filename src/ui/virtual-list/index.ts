export * from './default-virtual-scroll-strategy';
export * from './row-height';
export * from './virtual-item-directive';
export * from './virtual-placeholder-directive';
export * from './virtual-scroll-module';
export * from './virtual-scroll-state';
export * from './virtual-scroll-strategy';
export * from './virtual-scroll-component';
