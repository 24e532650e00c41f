import angular from 'angular-eslint';
import { readdirSync } from 'node:fs';
import tseslint from 'typescript-eslint';

/** These folders are the layers of the app. Every other folder of `src/` is a feature. */
const layers = ['platform', 'session', 'shared', 'app'];
const features = readdirSync('src', { withFileTypes: true })
  .filter(entry => entry.isDirectory() && !layers.includes(entry.name))
  .map(({ name }) => name);

/** Keeps folders from importing others. They open the pages of other features through `src/pages.ts`. */
const restrict = (folders, ...others) => ({
  files: folders.map(folder => `src/${folder}/**/*.ts`),
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            group: others.map(folder => `**/${folder}/**`),
            message: 'See "Folders" in ARCHITECTURE.md: this folder must not import that one.',
          },
        ],
      },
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
        message: 'Import single parts from @ionic/angular/<part>. Files that load at the start contain their icons.',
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
          message: 'This would load all icons. Import each one by its name.',
        },
        {
          selector:
            'CallExpression[callee.name=/^(answerOf|bringParties|ownParty)$/] > ArrowFunctionExpression, CallExpression[callee.property.name="knowsTeam"] > ArrowFunctionExpression',
          message: 'Pass an arrow field: a successful response only removes the Retry of the same function.',
        },
        {
          selector: 'CallExpression[callee.property.name=/^(toReversed|toSorted|toSpliced|with)$/]',
          message: 'Chrome 109, the last version for Windows 7 and 8, lacks this method.',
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
    // Importing the whole package would load everything that any page uses, at each visit.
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
  restrict(['platform'], 'session', 'shared', 'app', ...features),
  restrict(['session'], 'shared', 'app', ...features),
  restrict(['shared'], 'app', ...features),
  ...features.map(feature => restrict([feature], 'app', ...features.filter(other => other !== feature))),
);
