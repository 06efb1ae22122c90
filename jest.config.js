process.env.TZ = 'Asia/Baku'; // as on the company's phones: another zone has another day for some hours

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
  workerIdleMemoryLimit: '1500MB', // a worker keeps what its files have loaded; after hundreds it had 3 GB
  testPathIgnorePatterns: ['/node_modules/', '/out/', '/dist/'],
};
