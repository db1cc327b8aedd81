export * from './brute-force-matching';
export * from './earlier-copies';
export * from './play';
export * from './yardstick-matching';
