const tseslint = require('typescript-eslint');
const reactHooks = require('eslint-plugin-react-hooks');

/** Imports run one way: screens → mesh, cloud, commands, components → core → platform. */
const border = (files, forbidden, message) => ({
  files,
  ignores: ['**/*.test.ts', '**/*.test.tsx'],
  rules: {
    '@typescript-eslint/no-restricted-imports': ['error', { patterns: [{ regex: forbidden, message, allowTypeImports: true }] }],
  },
});

module.exports = tseslint.config(
  { ignores: ['node_modules', 'dist', '.expo', '*.config.js', 'app/images/**/*.generated.ts'] },
  ...tseslint.configs.recommended,
  {
    files: ['**/*.{js,ts,tsx}'],
    plugins: { 'react-hooks': reactHooks },
    rules: {
      'react-hooks/rules-of-hooks': 'error',
      'react-hooks/exhaustive-deps': 'error',
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@typescript-eslint/no-require-imports': 'off',
      'no-console': ['error', { allow: ['error', 'warn'] }],
    },
  },
  { files: ['sim/**', 'bench/**', 'tools/**', 'e2e/**'], rules: { 'no-console': 'off' } },
  {
    files: ['app/screens/**/*.tsx', 'app/components/**/*.tsx'],
    ignores: ['**/*.test.tsx', ...['Text', 'TextField', 'Touchable', 'PopUp'].map(name => `app/components/${name}.tsx`)],
    rules: {
      'no-restricted-imports': ['error', {
        paths: [{
          name: 'react-native',
          importNames: ['Alert', 'Button', 'Modal', 'Pressable', 'Switch', 'Text', 'TouchableHighlight', 'TouchableOpacity', 'TouchableWithoutFeedback'],
          message: 'app/components has one that looks like the rest, keeps the layout\'s text size and has a role and a name.',
        }],
      }],
    },
  },
  border(['app/components/**'], '/screens/', 'Screens import this room, not the other way round.'),
  border(
    ['app/mesh/**', 'app/cloud/**', 'app/commands/**'], '/screens/|(^|/)(MeshUtil|HttpUtil|ServerUtil|MqttClientUtil|MultiMqttClientUtil|GatewayHttpUtil|QuickSceneUtil)$',
    'These are the doors for screens. In here, import the file that defines the name.',
  ),
  border(['app/core/**'], '/(screens|mesh|cloud|commands|components)/', 'The core knows no other room than the platform.'),
  border(['app/platform/**'], '/(screens|mesh|cloud|commands|components)/|/core/(?!settings$|log$)', 'The platform knows of the app only its settings and its log.'),
  border(['sim/**'], 'react-native', 'The simulated installation runs without the app\'s toolkit.'),
);
