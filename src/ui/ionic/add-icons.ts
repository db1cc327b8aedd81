/** Where every `ion-icon` element looks up its name. */
interface IconRegistry {
  Ionicons?: { map?: Map<string, string> };
}

/**
 * What a build takes for "ionicons" (see `paths` in tsconfig.app.json), whose own entry loads a
 * runtime. `addIcons({ arrowBack })` registers the names "arrowBack" and "arrow-back".
 */
export function addIcons(icons: Record<string, string>): void {
  const registry = ((window as IconRegistry).Ionicons ??= {});
  const urls = (registry.map ??= new Map<string, string>());
  for (const [name, url] of Object.entries(icons)) {
    const hyphenated = name.replace(/[A-Z]/g, (capital) => `-${capital.toLowerCase()}`);
    urls.set(name, url).set(hyphenated, url);
  }
}
