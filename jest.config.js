module.exports = {
  preset: 'jest-expo/android',
  setupFiles: ['<rootDir>/scripts/jestSetup.js'],
  moduleNameMapper: {
    '^@/platform/(?!twins/)(.*)$': '<rootDir>/src/platform/twins/$1',
    '^@/(.*)$': '<rootDir>/src/$1',
    '^@expo/vector-icons/.*$': '<rootDir>/src/platform/twins/iconFont.tsx',
    '^demo/(.*)$': '<rootDir>/demo/$1',
  },
  testPathIgnorePatterns: ['/node_modules/', '/out/', '/dist/'],
};
