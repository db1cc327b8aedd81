import js from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import ts from 'typescript-eslint';
import areaImports from './scripts/area-imports-rule.mjs';

export default defineConfig(
  { ignores: ['dist', '.angular', '.cache', 'data', 'test-results'] },
  {
    files: ['**/*.ts'],
    extends: [js.configs.recommended, ts.configs.recommended, angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    plugins: { quivane: { rules: { 'area-imports': areaImports } } },
    rules: {
      'quivane/area-imports': 'error',
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          paths: ['@ionic/angular', '@ionic/angular/common'].map((name) => ({
            name,
            allowTypeImports: true,
            message: 'Import "@ionic/angular/ion-button": the main entry loads every component.',
          })),
          patterns: [
            { regex: '^vitest$', allowTypeImports: true, message: 'Use the globals of Vitest.' },
            {
              // That package is one file, so whatever any page takes of it is in the first load.
              regex: '^@angular/common$',
              importNamePattern: '^((Date|Decimal|Percent|Currency|TitleCase)Pipe|format[A-Z].*)$',
              message: 'Use `DayPipe`, `RoundedPipe` or `TitleCasePipe` of "#ui".',
            },
            {
              regex: '^@ionic/angular/(modal|popover)-controller$',
              allowTypeImports: true,
              message: 'The root provides no such controller. Use `ModalFactory` of "#platform".',
            },
          ],
        },
      ],
      // Our elements mirror the names of Ionic's and the browser's inputs and events.
      '@angular-eslint/no-input-rename': 'off',
      '@angular-eslint/no-output-rename': 'off',
      '@angular-eslint/no-output-native': 'off',
      '@angular-eslint/no-output-on-prefix': 'off',
    },
  },
  {
    // These rules need type information.
    files: ['**/*.ts'],
    languageOptions: {
      parserOptions: {
        project: ['tsconfig.spec.json', 'tsconfig.node.json', 'e2e/gallery/tsconfig.json'],
        tsconfigRootDir: import.meta.dirname,
      },
    },
    rules: {
      '@typescript-eslint/no-deprecated': 'error',
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': 'error',
    },
  },
  {
    // The bundler follows "export *" to the file that is used, but keeps a named re-export together
    // with everything else that its file names, which would put whole areas into the first load.
    files: ['src/**/index.ts', 'src/**/pure.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'ExportNamedDeclaration[exportKind="value"] > *',
          message: 'A public file holds only "export * from".',
        },
      ],
    },
  },
  {
    files: ['**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: {
      '@angular-eslint/template/eqeqeq': ['error', { allowNullOrUndefined: true }],
      // `autofocus` is a directive of ours, which waits until its page is shown.
      '@angular-eslint/template/no-autofocus': 'off',
    },
  },
);
