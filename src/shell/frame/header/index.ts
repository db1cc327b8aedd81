export * from './nav-header-component';
export * from './nav-header-icon-component';
export * from './tool-buttons-component';
