module.exports = {
  preset: 'jest-expo/android',
  setupFiles: ['<rootDir>/scripts/jestSetup.js'],
  moduleNameMapper: {
    '^@/platform/(?!twins/)(.*)$': '<rootDir>/src/platform/twins/$1',
    '^@/(.*)$': '<rootDir>/src/$1',
    '^@expo/vector-icons/.*$': '<rootDir>/src/platform/twins/iconFont.tsx',
    '^demo/(.*)$': '<rootDir>/demo/$1',
  },
  testTimeout: 20_000, // the first test of a file waits for its modules, which takes long on a busy machine
  testPathIgnorePatterns: ['/node_modules/', '/out/', '/dist/'],
};
