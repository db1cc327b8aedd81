export * from './brute-force-matching';
export * from './play';
export * from './yardstick-matching';
