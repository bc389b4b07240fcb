import tseslint from 'typescript-eslint';

/** Which of our folders each folder may import. */
const mayImport = {
  cdm: [],
  tracelet: ['cdm'],
  readings: ['cdm'],
  edits: ['cdm', 'readings'],
  charts: ['cdm', 'readings'],
  bridge: ['cdm', 'edits'],
  main: ['cdm', 'tracelet', 'readings', 'edits', 'charts', 'bridge', 'kit'],
  kit: [],
  forms: ['kit'],
  src: ['cdm', 'readings', 'edits', 'charts', 'bridge', 'kit', 'forms'],
};
/** The folders of `src/app` that all features may import. Each of them may import the ones before it. */
const common = ['state', 'shared', 'commands'];
const commonFor = (feature) => common.slice(0, common.includes(feature) ? common.indexOf(feature) : common.length);

/**
 * Which other features each feature of the screens may import: those whose component it shows, never in a circle. All
 * may import `state`, `shared` and `commands`. Only `frame` may import every feature.
 */
const mayShow = {
  ...Object.fromEntries(common.map((folder) => [folder, []])),
  trace: [],
  import: [],
  configuration: [],
  cloud: [],
  reports: [],
  instruments: [],
  results: [],
  otdr: ['trace'],
  measurements: ['otdr'],
  detail: ['measurements', 'otdr', 'configuration'],
  grid: ['import'],
  workspace: ['grid', 'detail', 'import'],
  jobs: ['configuration'],
  settings: ['cloud'],
};
const features = Object.keys(mayShow).concat('frame').join('|');

const ours = [...Object.keys(mayImport), 'test'].join('|');
/** Forbids a folder to import the folders `among`, except for those allowed. Such imports begin with "#" or "../". */
const only = (folder, allowed, among) => ({
  regex: `^(?:#|(?:\\.\\./)+)(?!(?:${[folder, ...allowed].join('|')})(?:/|$))(?:${among})(?:/|$)`,
  message: `${folder}/ may import: ${allowed.join(', ') || 'nothing of ours'}`,
});
const restricted = (files, patterns) => ({
  files: [files],
  ignores: ['**/*.test.ts', '**/*.spec.ts'],
  rules: { '@typescript-eslint/no-restricted-imports': ['error', { patterns }] },
});
const layers = Object.entries(mayImport).map(([folder, allowed]) =>
  restricted(`${folder}/**/*.ts`, [only(folder, allowed, ours)]),
);
const screens = Object.entries(mayShow).map(([feature, shown]) =>
  restricted(`src/app/${feature}/**/*.ts`, [
    only('src', mayImport.src, ours),
    only(feature, [...commonFor(feature), ...shown], features),
  ]),
);

/** Statements that save a line, and cost each reader more time than that. */
const tricks = [
  {
    selector: 'VariableDeclarator[id.type="ArrayPattern"][init.type="ArrayExpression"]',
    message: 'One declaration a line',
  },
  {
    selector: 'AssignmentExpression[left.type="ArrayPattern"][right.type="ArrayExpression"]',
    message: 'One assignment a line',
  },
  {
    selector: ':not(ExpressionStatement, ForStatement) > AssignmentExpression',
    message: 'An assignment is a statement of its own',
  },
];

export default tseslint.config(
  { ignores: ['dist', '.angular', '**/*.js'] },
  ...tseslint.configs.recommended,
  {
    rules: {
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
      'no-restricted-syntax': ['error', ...tricks],
    },
  },
  ...layers,
  ...screens,
);
