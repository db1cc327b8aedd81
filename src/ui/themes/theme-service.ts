import { DOCUMENT, inject, Service, signal } from '@angular/core';
import { DomController } from '@ionic/angular/dom-controller';

export interface ThemeDefinition {
  name: string;
  /** A value of null removes the variable. */
  styles: readonly { cssVariable: string; value: string | null }[];
}

/** Switches colour themes by the class "theme-" + name on the document's root element. */
@Service()
export class ThemeService {
  private readonly root = inject(DOCUMENT).documentElement;
  private readonly dom = inject(DomController);
  private readonly activeThemes = signal<readonly ThemeDefinition[]>([]);
  private currentTheme = 0;

  readonly themes: readonly ThemeDefinition[] = [
    { name: 'default', styles: [{ cssVariable: '--ion-toolbar-background', value: null }] },
    { name: 'night', styles: [] },
    { name: 'embedded', styles: [] },
    { name: 'electron', styles: [] },
  ];

  /** Makes a theme the only active one. An unknown name, as a URL may carry, is ignored. */
  setTheme(name: string): void {
    if (!this.findTheme(name)) return;
    this.removeThemes();
    this.addTheme(name);
  }

  addTheme(name: string): void {
    const theme = this.findTheme(name);
    if (!theme || this.isActive(name)) return;
    this.activeThemes.update((themes) => [...themes, theme]);
    this.dom.write(() => {
      // Another theme may have taken its place before the frame came.
      if (this.isActive(name)) this.apply(theme);
    });
  }

  removeThemes(): void {
    this.root.classList.remove(...this.activeThemes().map(({ name }) => `theme-${name}`));
    this.activeThemes.set([]);
  }

  cycleTheme(): void {
    this.currentTheme = (this.currentTheme + 1) % this.themes.length;
    this.setTheme(this.themes[this.currentTheme]!.name);
  }

  /** Reads a signal, so templates and computed values follow it. */
  isActive(name: string): boolean {
    return this.activeThemes().some((theme) => theme.name === name);
  }

  getActiveThemes(): readonly ThemeDefinition[] {
    return this.activeThemes();
  }

  findTheme(name: string): ThemeDefinition | undefined {
    return this.themes.find((theme) => theme.name === name);
  }

  private apply({ name, styles }: ThemeDefinition): void {
    this.root.classList.add(`theme-${name}`);
    for (const { cssVariable, value } of styles) this.root.style.setProperty(cssVariable, value);
  }
}
