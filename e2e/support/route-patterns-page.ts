// Runs in a blank page: loads every route table of the application, and lists its patterns.
import '@angular/compiler';
import type { Route, Routes } from '@angular/router';
import { APP_ROUTES } from '../../src/app/app-routes';

async function patternsOf(route: Route, above: string): Promise<string[]> {
  const outlet = route.outlet ? `${route.outlet}>` : '';
  const separator = route.path && above && !above.endsWith('>') ? '/' : '';
  const pattern = `${above}${outlet}${separator}${route.path ?? '(matcher)'}`;
  const children = route.children ?? ((await route.loadChildren?.()) as Routes | undefined);
  if (!children) return [pattern];
  return (await Promise.all(children.map((child) => patternsOf(child, pattern)))).flat();
}

Object.assign(globalThis, {
  routePatterns: async () => [...new Set(await patternsOf({ path: '', children: APP_ROUTES }, ''))],
});
