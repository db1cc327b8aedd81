import {
  type ActivatedRoute,
  type IsActiveMatchOptions,
  PRIMARY_OUTLET,
  type Router,
  UrlSegmentGroup,
  UrlTree,
} from '@angular/router';
import { debugLog } from '#util';

export const NAMED_OUTLET_DEBUG = false;

export type NamedOutlet = 'primary' | 'detail' | 'tools' | 'modal' | 'loader';

/** What the router takes as a target: path segments, and records of outlets or parameters. */
export type RouteCommands = readonly unknown[];

/** A target counts as active while its paths begin those of the current URL. */
export const PATH_SUBSET: IsActiveMatchOptions = {
  paths: 'subset',
  queryParams: 'ignored',
  matrixParams: 'ignored',
  fragment: 'ignored',
};

/** Commands that set one outlet, or clear it when there are none, and leave the others alone. */
export function namedOutletCommands(
  route: ActivatedRoute,
  outlet: string,
  commands?: RouteCommands | null,
): RouteCommands {
  const first = route.pathFromRoot
    .filter((step) => step.outlet === PRIMARY_OUTLET)
    .flatMap((step) => step.snapshot.url)
    .find(({ path }) => path);
  const outlets = { [outlet]: commands?.length ? commands : null };
  debugLog(NAMED_OUTLET_DEBUG, 'NOL:')('commands', first?.path, outlets);
  return [first ? `/${first.path}` : '', { outlets }];
}

/** The part of the current URL that belongs to one outlet; nothing while it is empty. */
export function getOutletUrl(router: Router, outlet: string = PRIMARY_OUTLET): string | undefined {
  return outletUrlOf(router.parseUrl(router.url), outlet);
}

export function outletUrlOf(tree: UrlTree, outlet: string = PRIMARY_OUTLET): string | undefined {
  return tree.root.children[outlet]?.toString();
}

export function withoutOutlets(tree: UrlTree, ...outlets: NamedOutlet[]): UrlTree {
  const children = { ...tree.root.children };
  for (const outlet of outlets) delete children[outlet];
  const root = new UrlSegmentGroup(tree.root.segments, children);
  return new UrlTree(root, tree.queryParams, tree.fragment);
}

/** Commands that rebuild the paths and outlets of a URL, without any of its parameters. */
export function urlTreeToCommands(tree: UrlTree): RouteCommands {
  const commands = commandsOf(tree.root);
  return typeof commands[0] === 'string' ? commands : ['/', ...commands];
}

function commandsOf(group: UrlSegmentGroup): RouteCommands {
  const paths = group.segments.map(({ path }) => path);
  if (!group.hasChildren()) return paths;
  const outlets = Object.entries(group.children).map(([name, child]) => [name, commandsOf(child)]);
  return [...paths, { outlets: Object.fromEntries(outlets) }];
}
