export * from './app-plugins';
export * from './data-plugins';
export * from './device-plugin';
export * from './safe-area-controller';
export * from './screen-plugins';
export * from './sensor-plugins';
export * from './text-file-picker';
