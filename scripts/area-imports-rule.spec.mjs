/*
 * Tests the import rule through ESLint itself, with the project's configuration, on one-line
 * sources that are linted under invented paths. Each table row gives the importing file, the
 * source and whether that is allowed. The first table covers static re-exports and the second
 * import(), for which the order of the areas is lifted.
 */
import { ESLint } from 'eslint';
import ts from 'typescript-eslint';

// The project's own configuration, less the rules that need these made-up files to exist.
const eslint = new ESLint({ overrideConfig: ts.configs.disableTypeChecked });

/**
 * Gives the id of every message, so a row also fails when some other rule objects to the line.
 */
async function brokenRules(filePath, code) {
  const [{ messages }] = await eslint.lintText(code, { filePath });
  return messages.map(({ ruleId }) => ruleId);
}

it.each([
  ['src/core/a.ts', '#util', true],
  ['src/core/sync/a.ts', '../config', true],
  ['src/app/a.ts', '#cards/pages', true],
  ['src/main.ts', './app/app-module', true],
  ['backend/a.ts', '#cards/core/pure', true],
  ['src/ui/a.spec.ts', '#core/testing', true],
  ['src/ui/testing/a.ts', '#core/testing', true],
  ['bench/a.ts', '#backend/testing', true],
  ['src/decks/core/pure.ts', '#cards/core/pure', true],
  // The order of the areas
  ['src/core/a.ts', '#ui', false],
  ['src/ui/a.ts', '#cards/core', false],
  ['src/cards/core/a.ts', '#cards/components', false],
  ['src/cards/pages/a.ts', '#search/options', false],
  ['src/core/a.ts', '#core', false],
  // Folders and entries that aren't listed
  ['src/stray/a.ts', '#util', false],
  ['src/cards/a.ts', '#util', false],
  ['src/app/a.ts', '#stray', false],
  ['src/app/a.ts', '#ui/prompts', false],
  ['src/app/a.ts', '../stray/a', false],
  // Relative paths that leave their area
  ['src/ui/a.ts', '../core/config', false],
  ['src/ui/a.ts', '../app/app-component', false],
  ['src/app/a.ts', '../shell/frame/master-detail', false],
  ['src/app/a.ts', '../../backend/server', false],
  ['backend/a.ts', '../src/util/arrays', false],
  // Angular where there must be none
  ['src/util/a.ts', '@angular/core', false],
  ['src/decks/core/pure.ts', '@angular/core', false],
  ['src/decks/core/pure.ts', './service', false],
  ['src/decks/core/records/index.ts', '#cards/core', false],
  ['backend/a.ts', '#cards/core', false],
  // Test helpers in the product
  ['src/ui/a.ts', '#core/testing', false],
  ['src/ui/a.ts', './testing', false],
  ['backend/a.ts', '#backend/testing', false],
])('%s importing %s is allowed: %s', async (filePath, source, allowed) => {
  // `export *` suits the "pure.ts" and "index.ts" rows too, where the configuration forbids named
  // value exports.
  const broken = await brokenRules(filePath, `export * from '${source}';`);
  // An exact list: a refused import must be reported once, by this rule alone.
  expect(broken).toEqual(allowed ? [] : ['quivane/area-imports']);
});

// "#search/options" from "src/cards/pages" is refused in the table above but allowed here.
// Unlisted entries, test helpers and relative paths into another area stay forbidden even on
// demand.
it.each([
  ['src/cards/pages/a.ts', '#search/options', true],
  ['src/cards/components/a.ts', '#collection/actions', true],
  ['src/cards/pages/a.ts', '#stray', false],
  ['src/cards/pages/a.ts', '#core/testing', false],
  ['src/cards/pages/a.ts', '../../account/login', false],
])('%s loading %s on demand is allowed: %s', async (filePath, source, allowed) => {
  const broken = await brokenRules(filePath, `export const load = () => import('${source}');`);
  expect(broken).toEqual(allowed ? [] : ['quivane/area-imports']);
});
