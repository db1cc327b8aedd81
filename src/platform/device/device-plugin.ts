import { InjectionToken } from '@angular/core';
import { isPlatform } from '@ionic/core/components';

export interface ListenerHandle {
  remove(): Promise<void>;
}

/** A plugin that reports events; `Events` maps each event's name to what it carries. */
export interface PluginEvents<Events> {
  addListener<Name extends keyof Events>(
    name: Name,
    listener: (event: Events[Name]) => void,
  ): Promise<ListenerHandle>;
  removeAllListeners(): Promise<void>;
}

type Operations = Record<string, (...args: unknown[]) => Promise<unknown>>;

/** The injector and `await` look for these names, and must not take them for operations. */
const PROBES = new Set<string | symbol>(['then', 'ngOnDestroy']);

/**
 * Stands for the plugin that `load` gives under `name`, and loads it with the first call. The
 * plugin comes inside a record, as it would take the `then` of a promise for a native call.
 */
export function lazyPlugin<T extends object>(name: string, load: () => Promise<object>): T {
  let loading: Promise<Record<string, Operations>> | undefined;
  const call = async (operation: string, args: unknown[]) => {
    loading ??= load() as Promise<Record<string, Operations>>;
    const holder = await loading.catch((error: unknown) => {
      // The script may arrive next time, when the device is online again.
      loading = undefined;
      throw error;
    });
    const plugin = holder[name];
    if (!plugin?.[operation]) throw new Error(`${name} has no operation "${operation}".`);
    return plugin[operation](...args);
  };
  return new Proxy({} as T, {
    get: (_, key) =>
      typeof key === 'string' && !PROBES.has(key)
        ? (...args: unknown[]) => call(key, args)
        : undefined,
  });
}

/** The token of a device function whose plugin a package brings, with its web version. */
export function devicePlugin<T extends object>(name: string, load: () => Promise<object>) {
  return new InjectionToken<T>(name, { factory: () => lazyPlugin<T>(name, load) });
}

/**
 * The token of a device function that browsers allow only in direct answer to a tap. Outside the
 * phone shells `web` serves: by the time the plugin's script has arrived, Safari refuses.
 */
export function tapPlugin<T extends object>(
  name: string,
  load: () => Promise<object>,
  web: () => T,
) {
  return new InjectionToken<T>(name, {
    factory: () => (isPlatform('capacitor') ? lazyPlugin<T>(name, load) : web()),
  });
}

/** The token of a device function that the native shell brings; elsewhere `web` serves, or it fails. */
export function shellPlugin<T extends object>(name: string, web?: () => Promise<T>) {
  return devicePlugin<T>(name, async () => {
    const { registerPlugin } = await import('@capacitor/core');
    return { [name]: registerPlugin(name, web && { web }) };
  });
}
