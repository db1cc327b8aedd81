import { ESLint } from 'eslint';

const eslint = new ESLint();

it.each([
  ['src/core/a.ts', '#util', true],
  ['src/core/sync/a.ts', '../config', true],
  ['src/cards/pages/a.ts', '#search', true],
  ['src/app/a.ts', '#cards/pages', true],
  ['backend/a.ts', '#cards/core/pure', true],
  ['src/core/a.ts', '#ui', false],
  ['src/cards/core/a.ts', '#cards/components', false],
  ['src/core/a.ts', '#core', false],
  ['src/ui/a.ts', '../core/config', false],
  ['src/ui/a.ts', '../app/app-component', false],
  ['src/app/a.ts', './frame/master-detail', false],
  ['backend/a.ts', '../src/util/arrays', false],
])('%s importing %s is allowed: %s', async (filePath, source, allowed) => {
  const [{ messages }] = await eslint.lintText(`export * from '${source}';`, { filePath });
  expect(messages.map(({ ruleId }) => ruleId)).toEqual(allowed ? [] : ['quivane/area-imports']);
});
