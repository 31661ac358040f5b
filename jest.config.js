module.exports = {
  preset: 'jest-expo',
  testMatch: ['<rootDir>/{app,days,sim,tools}/**/*.test.ts?(x)'],
  // Tests speak with the simulated installation over the real network, on machines that may have much else to do.
  testTimeout: 20_000,
  testEnvironment: '<rootDir>/tools/jest/environment.js',
  setupFiles: ['<rootDir>/tools/jest/setup.js'],
  setupFilesAfterEnv: ['<rootDir>/tools/jest/endMesh.ts'],
  // Jest would load this library's build for browsers.
  moduleNameMapper: { '^mqtt$': '<rootDir>/node_modules/mqtt/build/index.js' },
  transformIgnorePatterns: [
    'node_modules/(?!((jest-)?react-native|@react-native(-community)?|expo(nent)?|@expo(nent)?/.*|@expo-google-fonts/.*|react-navigation|@react-navigation/.*|react-native-svg|@noble/.*|aedes/))',
  ],
};
