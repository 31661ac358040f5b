const tseslint = require('typescript-eslint');
const reactHooks = require('eslint-plugin-react-hooks');

/** The layers of `app/`, lowest first. Each may only import from those before it. */
const layers = ['platform', 'core', 'mesh', 'cloud', 'commands', 'home', 'screens'];
const order = `Imports run one way: ${[...layers].reverse().join(' → ')}.`;

const forbid = (regex, message) => ({ regex, message });
const facades = forbid(
  '(^|/)(MeshUtil|HttpUtil|ServerUtil|MqttClientUtil|MultiMqttClientUtil|GatewayHttpUtil|QuickSceneUtil|RoomDataUtil)$',
  'These facades are for screens. In here, import the file that defines the name.',
);

const border = (folder, ...patterns) => ({
  files: [`${folder}/**`],
  ignores: ['**/*.test.ts', '**/*.test.tsx', '**/*.fixture.ts'],
  rules: { '@typescript-eslint/no-restricted-imports': ['error', { patterns }] },
});

const borders = layers.slice(0, -1).map((layer, place) => border(
  `app/${layer}`,
  forbid(`/(${[...layers.slice(place + 1).filter(above => above !== 'core'), 'components'].join('|')})/`, order),
  // The platform may only import the settings and the log from the core.
  ...(layer === 'platform' ? [forbid('/core/(?!settings$|log$)', order)] : [facades]),
));

module.exports = tseslint.config(
  { ignores: ['node_modules', 'dist', 'pictures', '.expo', '*.config.js', 'app/images/**/*.generated.ts'] },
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
  {
    files: ['**/*.{ts,tsx}'],
    languageOptions: { parserOptions: { projectService: true } },
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      // Listeners and timers may be asynchronous.
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
    },
  },
  { files: ['sim/**', 'bench/**', 'tools/**', 'e2e/**'], rules: { 'no-console': 'off' } },
  {
    files: ['app/screens/**/*.tsx', 'app/components/**/*.tsx'],
    ignores: ['**/*.test.tsx', ...['FieldRow', 'Text', 'TextField', 'Touchable', 'PopUp'].map(name => `app/components/${name}.tsx`)],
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
  ...borders,
  border('app/components', forbid('/(home|screens)/', 'Components stand beside the home and do not know it.'), facades),
  border('app/screens/start/Welcome', forbid(
    '(^|/)(MeshUtil|ServerUtil|QuickSceneUtil|RoomDataUtil)$',
    'The first load carries the start screen alone, and these facades bring their whole layer along. Import the file that defines the name.',
  )),
  border('sim', forbid('react-native|/AppGlobals$', 'The simulated installation runs without the app\'s toolkit, and `AppGlobals` brings it along.')),
);
