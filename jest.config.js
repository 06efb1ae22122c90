module.exports = {
  preset: 'jest-expo/android',
  moduleNameMapper: { '^@/(.*)$': '<rootDir>/src/$1', '^demo/(.*)$': '<rootDir>/demo/$1' },
};
