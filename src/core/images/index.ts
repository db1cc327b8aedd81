export * from './cached-image-directive';
export * from './card-image-urls';
export * from './card-img-url-pipe';
export * from './image-cache-service';
