import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { withBranch } from './routeBranch';

const { getStateFromPath } = jest.requireActual('expo-router/build/fork/getStateFromPath');
const { getNavigationConfig } = jest.requireActual('expo-router/build/getLinkingConfig');
const { getRoutes } = jest.requireActual('expo-router/build/getRoutes');

const root = join(__dirname, '../app');
const files = readdirSync(root, { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith('.tsx'));
const context = Object.assign(() => ({ default: () => null }), {
  keys: () => files.map((file) => `./${file}`),
  resolve: String,
  id: 'app',
});
const config = getNavigationConfig(getRoutes(context, { skipGenerated: true, ignoreEntryPoints: true }), true, {});

const addresses = files
  .map((file) => `/${file.replace(/\.tsx$/, '')}`)
  .filter((file) => !/\/[_+][^/]*$/.test(file))
  .map((file) => file.replace(/\/\([^/]*\)/g, '').replace(/\/index$/, '') || '/');

test('every address leads to the same screen as with all routes', () => {
  const quick = withBranch(getStateFromPath);
  // With all routes each takes 30 ms, so the forms that an address can come in take turns.
  const asked = addresses.flatMap((address, i) => {
    const filled = address.replace(/\[\w+\]/g, '7d1f0a52-3c4e-4b7a-9a11-0c2f5e6d7a88');
    return [filled, filled + ['?customer=1&name=A%20B#x', '/', '/nowhere'][i % 3]];
  });
  for (const address of [...asked, '/nowhere', '/pos/nowhere/at/all', '/(app)/pos', '']) {
    expect({ address, state: quick(address, config) }).toEqual({ address, state: getStateFromPath(address, config) });
  }
});
