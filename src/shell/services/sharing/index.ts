export * from './download-service';
export * from './file-export-service';
export * from './files-service';
export * from './image-actions-service';
export * from './qr-code-service';
export * from './share-service';
export * from './sharing-module';
export * from './tap-renewal';
