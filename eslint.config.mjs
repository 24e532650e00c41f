import angular from 'angular-eslint';
import { readdirSync } from 'node:fs';
import tseslint from 'typescript-eslint';

/** These folders are the layers of the app. Every other folder of `src/` is a feature. */
const floors = ['platform', 'session', 'shared', 'app'];
const features = readdirSync('src', { withFileTypes: true })
  .filter(entry => entry.isDirectory() && !floors.includes(entry.name))
  .map(({ name }) => name);

/** A room may only import from the rooms below it. It opens the pages of other rooms through `src/pages.ts`. */
const room = (folders, ...closed) => ({
  files: folders.map(folder => `src/${folder}/**/*.ts`),
  rules: {
    'no-restricted-imports': [
      'error',
      { patterns: [{ group: closed.map(folder => `**/${folder}/**`), message: 'This room stands above or beside.' }] },
    ],
  },
});

const single = (...barrels) => ({
  '@typescript-eslint/no-restricted-imports': [
    'error',
    {
      paths: barrels.map(name => ({
        name,
        allowTypeImports: true,
        message: 'Import single parts from @ionic/angular/<part>. What the start shows draws its icons in place.',
      })),
    },
  ],
});

export default tseslint.config(
  { ignores: ['dist', '.angular', 'node_modules', 'data', 'public', 'test-results'] },
  {
    files: ['**/*.ts'],
    extends: [...tseslint.configs.strict, ...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      '@typescript-eslint/no-extraneous-class': 'off',
      '@typescript-eslint/no-invalid-void-type': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_' }],
      '@angular-eslint/component-class-suffix': ['error', { suffixes: ['Page', 'Component'] }],
      'max-lines': ['error', { max: 450, skipComments: true }],
      'no-restricted-syntax': [
        'error',
        {
          selector: 'ImportDeclaration[source.value="ionicons/icons"] > ImportNamespaceSpecifier',
          message: 'This fetches every icon there is: import each by its name.',
        },
        {
          selector:
            'CallExpression[callee.name=/^(answerOf|bringParties|ownParty)$/] > ArrowFunctionExpression, CallExpression[callee.property.name="knowsTeam"] > ArrowFunctionExpression',
          message: 'A failed load is forgotten by its function: pass an arrow field, or its Retry stays for good.',
        },
        {
          selector: 'CallExpression[callee.property.name=/^(toReversed|toSorted|toSpliced|with)$/]',
          message: 'Chrome 109, the last one of older PCs, has none of these.',
        },
      ],
    },
  },
  {
    // Test files may be as long as their cases need.
    files: ['**/*.test.ts'],
    rules: { 'max-lines': 'off' },
  },
  {
    files: ['**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
    rules: {
      // These directives add the text themselves.
      '@angular-eslint/template/elements-content': [
        'error',
        { allowList: ['appField', 'appIconButton', 'appMark', 'appMarkup'] },
      ],
    },
  },
  {
    // The barrel would load everything that any page uses, at each visit.
    files: ['src/**/*.ts'],
    ignores: ['**/*.test.ts'],
    rules: single('@ionic/angular'),
  },
  {
    files: [
      'src/main.ts',
      'src/app/*.ts',
      'src/platform/*.ts',
      'src/session/**/*.ts',
      'src/start/login/*.ts',
      'src/shared/network-banner/*.ts',
    ],
    ignores: ['**/*.test.ts'],
    rules: single('@ionic/angular', 'ionicons', 'ionicons/icons'),
  },
  room(['platform'], 'session', 'shared', 'app', ...features),
  room(['session'], 'shared', 'app', ...features),
  room(['shared'], 'app', ...features),
  ...features.map(feature => room([feature], 'app', ...features.filter(other => other !== feature))),
);
