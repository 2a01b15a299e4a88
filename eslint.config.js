/*
 * Builds one flat lint configuration, in which a later entry overrides an earlier one for the
 * files both match. The shared presets come first and prettier after them, which switches off
 * their formatting rules. The project's own rules follow, and the last entries narrow by path.
 */
import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import globals from 'globals'
import ts from 'typescript-eslint'

/**
 * The first object holds nothing but ignores, which makes it count for the whole run; beside other
 * keys it would only limit its own entry. In the lookbehind rule, LOOK becomes a pattern that
 * finds (?<= and (?<! but leaves named groups such as (?<year> alone.
 */
export default ts.config(
  { ignores: ['dist', 'data', 'test-results', 'pictures', 'src/components.d.ts'] },
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/recommended'],
  prettier,
  {
    languageOptions: { globals: { ...globals.browser, ...globals.node } },
    rules: {
      // Server records have fields that no screen names.
      '@typescript-eslint/no-explicit-any': 'off',
      '@typescript-eslint/no-non-null-assertion': 'off',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
      eqeqeq: 'error',
      // The first bytes of files.
      'no-control-regex': 'off',
      'no-console': ['error', { allow: ['info', 'error'] }],
      'vue/multi-word-component-names': 'off',
      // Properties that servers and templates have named.
      'vue/prop-name-casing': 'off',
      'vue/require-default-prop': 'off',
    },
  },
  { files: ['**/*.{ts,vue}'], rules: { 'no-undef': 'off' } },
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    files: ['src/**'],
    rules: {
      // A file that holds one doesn't load on iPhones before iOS 16.4.
      'no-restricted-syntax': [
        'error',
        ...['Literal[regex.pattern=/LOOK/]', 'TemplateElement[value.raw=/LOOK/]'].map(selector => ({
          selector: selector.replace('LOOK', '\\(\\?<[=!]'),
          message: 'Some phones know no lookbehind.',
        })),
      ],
    },
  },
  { files: ['scripts/**'], rules: { 'no-console': 'off' } },
)
