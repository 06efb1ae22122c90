module.exports = {
  preset: 'jest-expo/android',
  moduleNameMapper: {
    '^@/platform/(.*)$': '<rootDir>/src/platform/twins/$1',
    '^@/(.*)$': '<rootDir>/src/$1',
    '^demo/(.*)$': '<rootDir>/demo/$1',
  },
  testPathIgnorePatterns: ['/node_modules/', '/out/', '/dist/'],
};
