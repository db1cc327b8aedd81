/*
 * Drives ThemeService with a fake DomController that only collects writes, so the test decides
 * when a frame comes.
 */
import { TestBed } from '@angular/core/testing';
import { DomController } from '@ionic/angular/dom-controller';
import { ThemeService } from './theme-service';

it('ThemeService leaves only the wanted themes, however many were set within a frame', () => {
  const writes: (() => void)[] = [];
  TestBed.overrideProvider(DomController, { useValue: { write: writes.push.bind(writes) } });
  const themes = TestBed.inject(ThemeService);
  onTestFinished(() => themes.removeThemes());
  const afterFrame = () => {
    // The list is emptied before its writes run, so each call stands for one frame.
    for (const write of writes.splice(0)) write();
    return [...document.documentElement.classList].filter((name) => name.startsWith('theme-'));
  };

  themes.setTheme('night');
  themes.setTheme('default');
  themes.addTheme('embedded');
  expect(afterFrame()).toEqual(['theme-default', 'theme-embedded']);
  themes.setTheme('no such theme');
  expect(afterFrame()).toEqual(['theme-default', 'theme-embedded']);
  // The cycle keeps its own index, which setTheme leaves at 0, so one step gives 1, night.
  themes.cycleTheme();
  expect(afterFrame()).toEqual(['theme-night']);
});
