/*
 * Appends script elements to the page's head and reports by a boolean, not an exception, whether
 * they loaded. A weak map from element to promise lets a second call wait for a script still under
 * way instead of adding it again.
 */
import { DOCUMENT, inject, Service } from '@angular/core';

export interface ScriptOptions {
  async?: boolean;
}

/** Adds outside scripts to the page, each of them once. */
@Service()
export class ScriptLoaderService {
  private readonly document = inject(DOCUMENT);
  private readonly loading = new WeakMap<HTMLScriptElement, Promise<boolean>>();

  /** Loads the scripts one after another. Never fails; tells whether all of them are there. */
  async loadScripts(urls: string | string[], options: ScriptOptions = {}): Promise<boolean> {
    let complete = true;
    for (const url of [urls].flat()) {
      // `src` reads back as an absolute address, so a relative one is found as a part of it.
      const present = Array.from(this.document.scripts).find(({ src }) => src.includes(url));
      // A script that was not added here has no promise and counts as loaded.
      const loaded = present ? (this.loading.get(present) ?? true) : this.add(url, options);
      if (!(await loaded)) complete = false;
    }
    return complete;
  }

  private add(url: string, { async = false }: ScriptOptions): Promise<boolean> {
    const script = this.document.createElement('script');
    Object.assign(script, { src: url, charset: 'utf-8', async });
    const loaded = new Promise<boolean>((resolve) => {
      script.onload = () => resolve(true);
      script.onerror = (error) => {
        console.log('SCRIPT ERRORED', error);
        // Once removed, it is no longer found by `loadScripts`, so a later call tries again.
        script.remove();
        console.log('SCRIPT LOAD FAILURE', script, error);
        resolve(false);
      };
    });
    this.loading.set(script, loaded);
    this.document.head.append(script);
    return loaded;
  }
}
