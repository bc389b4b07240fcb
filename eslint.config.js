import tseslint from 'typescript-eslint';

/** Which of our folders each folder may import. */
const mayImport = {
  cdm: [],
  tracelet: ['cdm'],
  readings: ['cdm'],
  edits: ['cdm', 'readings'],
  charts: ['cdm', 'readings'],
  bridge: ['cdm'],
  main: ['cdm', 'tracelet', 'readings', 'edits', 'charts', 'bridge', 'kit'],
  kit: [],
  forms: ['kit'],
  src: ['cdm', 'readings', 'edits', 'charts', 'bridge', 'kit', 'forms'],
};
const ours = [...Object.keys(mayImport), 'test'].join('|');
const layers = Object.entries(mayImport).map(([folder, allowed]) => ({
  files: [`${folder}/**/*.ts`],
  ignores: ['**/*.test.ts', '**/*.spec.ts'],
  rules: {
    '@typescript-eslint/no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            regex: `^(?:#|(?:\\.\\./)+)(?!(?:${[folder, ...allowed].join('|')})(?:/|$))(?:${ours})(?:/|$)`,
            message: `${folder}/ may import: ${allowed.join(', ') || 'nothing of ours'}`,
          },
        ],
      },
    ],
  },
}));

export default tseslint.config(
  { ignores: ['dist', '.angular', '**/*.js'] },
  ...tseslint.configs.recommended,
  {
    rules: {
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
    },
  },
  ...layers,
);
