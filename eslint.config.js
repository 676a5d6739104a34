import { createTypeScriptImportResolver } from 'eslint-import-resolver-typescript'
import importX from 'eslint-plugin-import-x'
import vue from 'eslint-plugin-vue'
import { defineConfig } from 'eslint/config'
import typescript from 'typescript-eslint'

const navigation = 'CallExpression[callee.property.name=/^(push|replace)$/]'
const withQuery = "ObjectExpression:has(> Property[key.name='query'])"
const toNamedPage = "> Property[key.name='name']"
const toOtherPath = "> Property[key.name='path']:not([value.property.name='path'])"

const ownQuery = {
  selector: `${navigation} > ${withQuery}:not(:has(${toNamedPage}, ${toOtherPath}))`,
  message: 'A page writes its own query through usePageQuery, which never calls off a way out.',
}

const lookbehind = {
  selector: String.raw`:matches(Literal[raw=/\(\?<[=!]/], TemplateElement[value.raw=/\(\?<[=!]/])`,
  message: 'Below iOS 16.4, a pattern with lookbehind keeps the whole script from loading.',
}

const literalSpread = {
  selector: 'SpreadElement > ObjectExpression',
  message: 'Fields stand in the object itself, where a wrong name is found.',
}

const typeTokens = {
  create: ({ report, sourceCode }) => ({
    Program() {
      for (const { index } of sourceCode.text.matchAll(/^ *font(-size)?: [\d.]+(px|rem)/gm)) {
        const loc = sourceCode.getLocFromIndex(index)
        report({ loc, message: 'Texts have the sizes of tokens.css: `font: var(--type-small)`.' })
      }
    },
  }),
}

const keptPaths = [
  {
    name: 'vue',
    importNames: ['defineAsyncComponent'],
    message: 'What is fetched later comes back with the signal: use retriedComponent.',
  },
]

const keptPatterns = [
  { group: ['@/*/**/*Page.vue'], message: 'Only the route table imports pages.' },
  {
    group: ['@capacitor/*', '@capacitor-community/*'],
    message: 'The native bridge is imported in core/platform only.',
  },
]

const drawingTools = { group: ['konva', 'konva/**'], message: 'Konva is imported in canvas/scene only.' }

/** A room imports only rooms that stand before it. */
const rooms = `
  core ui consents app-update generation billing sharing notices
  stores products templates support characters
  playback devices device-setup device-care ads creation chat canvas tasks
  account settings home profile app
`
  .trim()
  .split(/\s+/)

export default defineConfig(
  { ignores: ['dist', 'dist-trial', '.service', 'test-results', 'node_modules'] },
  typescript.configs.strict,
  typescript.configs.stylistic,
  vue.configs['flat/recommended'],
  {
    files: ['**/*.{ts,vue,js}'],
    languageOptions: { parserOptions: { parser: typescript.parser } },
    plugins: { 'import-x': importX },
    settings: {
      'import-x/extensions': ['.ts', '.vue'],
      'import-x/parsers': { '@typescript-eslint/parser': ['.ts'], 'vue-eslint-parser': ['.vue'] },
      'import-x/resolver-next': [createTypeScriptImportResolver({ alwaysTryTypes: true })],
    },
    rules: {
      'import-x/no-cycle': ['error', { ignoreExternal: true }],
      'import-x/no-restricted-paths': [
        'error',
        {
          zones: [
            ...rooms.slice(0, -1).map((room, place) => ({
              target: `./src/${room}`,
              from: rooms.slice(place + 1).map((later) => `./src/${later}`),
              message: `${room} stands below: what both need moves down, or app/ hands it a function at start.`,
            })),
            {
              target: './src',
              from: ['./service', './phone'],
              message: 'The app knows the service and the phone only from outside.',
            },
          ],
        },
      ],
      'no-restricted-imports': ['error', { paths: keptPaths, patterns: [...keptPatterns, drawingTools] }],
      'no-restricted-globals': [
        'error',
        ...['localStorage', 'sessionStorage'].map((name) => ({
          name,
          message: 'It may be full or blocked: use core/storage.',
        })),
      ],
      'no-restricted-syntax': ['error', ownQuery, lookbehind, literalSpread],
      'vue/no-restricted-syntax': ['error', ownQuery, lookbehind, literalSpread],
      '@typescript-eslint/no-invalid-void-type': 'off',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
      '@typescript-eslint/consistent-type-definitions': 'off',
      '@typescript-eslint/no-empty-function': 'off',
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      'vue/define-macros-order': ['error', { order: ['defineOptions', 'defineProps', 'defineEmits'] }],
      'vue/block-order': ['error', { order: ['script', 'template', 'style'] }],
      // Prettier lays the templates out.
      'vue/max-attributes-per-line': 'off',
      'vue/singleline-html-element-content-newline': 'off',
      'vue/multiline-html-element-content-newline': 'off',
      'vue/html-self-closing': 'off',
      'vue/html-indent': 'off',
      'vue/html-closing-bracket-newline': 'off',
      'vue/first-attribute-linebreak': 'off',
    },
  },
  {
    files: ['**/*.vue'],
    plugins: { kit: { rules: { 'type-tokens': typeTokens } } },
    rules: { 'kit/type-tokens': 'error' },
  },
  {
    files: [
      'src/app/routes.ts',
      'src/core/async/retriedComponent.ts',
      'src/core/platform/**',
      'phone/**',
      '**/*.test.ts',
    ],
    rules: { 'no-restricted-imports': 'off' },
  },
  {
    files: ['src/canvas/scene/**'],
    rules: { 'no-restricted-imports': ['error', { paths: keptPaths, patterns: keptPatterns }] },
  },
  {
    files: ['src/core/storage/phoneStorage.ts', 'scripts/{pagesAhead,speed}.js', 'tests/**', '**/*.test.ts'],
    rules: { 'no-restricted-globals': 'off' },
  },
  {
    files: ['src/core/navigation/usePageQuery.ts'],
    rules: { 'no-restricted-syntax': ['error', lookbehind] },
  },
)
