import type { Observable } from 'rxjs';
import type { NamedOutlet, RouteCommands } from '#navigation';

/** A value, or a promise or stream of it. Of a stream, the latest value counts. */
export type Eventual<T> = T | Promise<T> | Observable<T>;

/** The groups of the start menu, in the order in which they are listed. */
export const MENU_SLOTS = ['header', 'start', 'primary', 'contextual', 'end', 'footer'] as const;

export type MenuSlot = (typeof MENU_SLOTS)[number];

/** An entry of a side menu. It leads to `url`, else opens `detail`, else runs `action`. */
export interface MenuItem {
  id?: string;
  title?: Eventual<string | null | undefined>;
  url?: Eventual<RouteCommands | string | null | undefined>;
  urlDirection?: 'root' | 'forward' | 'back';
  detail?: Eventual<RouteCommands | null | undefined>;
  detailOutlet?: NamedOutlet;
  skipLocationChange?: boolean;
  action?: () => unknown;
  icon?: Eventual<string | null | undefined>;
  iconMode?: 'ios' | 'md';
  iconClass?: string;
  /** The colour of the icon. */
  color?: Eventual<string | null | undefined>;
  labelColor?: string;
  class?: string;
  slot?: MenuSlot;
  when?: Eventual<boolean | null | undefined>;
  disabled?: Eventual<boolean | null | undefined>;
  closeMenu?: boolean;
}

export interface MenuProvider {
  /** Asked again whenever a provider comes or goes. */
  getMenuItems(): readonly MenuItem[];
  /** Lower comes first; none counts as 0. */
  getMenuPriority?(): number | null | undefined;
}

/** Something that must act when the user quits the desktop application. */
export interface QuitHandler {
  quit(): unknown;
}
