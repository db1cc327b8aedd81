export * from './changes';
export * from './diff-formats';
export * from './diffs';
