interface Tab {
  evaluate<T>(work: () => Promise<T>): Promise<T>;
}

/** What the offline worker still lacks of the files that the application starts with. */
export function missingOfflineFiles(tab: Tab): Promise<string[]> {
  return tab.evaluate(async () => {
    if (!navigator.serviceWorker.controller) return ['the worker'];
    const manifest = (await (await fetch('/ngsw.json')).json()) as {
      assetGroups: [{ urls: string[] }];
    };
    const { urls } = manifest.assetGroups[0];
    const copies = await Promise.all(urls.map((file) => caches.match(file, { ignoreVary: true })));
    return urls.filter((_, index) => !copies[index]);
  });
}
