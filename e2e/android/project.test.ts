import { execFile } from 'node:child_process';
import { cpSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { AndroidConfig } from 'expo/config-plugins';

// The native project is written anew for each build, so what the app needs of it can only be seen there.
const root = join(__dirname, '../..');
const dir = mkdtempSync(join(tmpdir(), 'android-'));
let manifest: AndroidConfig.Manifest.AndroidManifest;

beforeAll(async () => {
  for (const name of ['app.config.ts', 'package.json', 'assets', 'plugins']) {
    cpSync(join(root, name), join(dir, name), { recursive: true });
  }
  symlinkSync(join(root, 'node_modules'), join(dir, 'node_modules'));
  const expo = join(root, 'node_modules/.bin/expo');
  await promisify(execFile)(expo, ['prebuild', '--platform', 'android', '--no-install'], {
    cwd: dir,
    env: { ...process.env, CI: '1', NODE_ENV: 'production', MAPS_KEY: '', PUSH_CONFIG: '' },
  });
  manifest = await AndroidConfig.Manifest.readAndroidManifestAsync(
    join(dir, 'android/app/src/main/AndroidManifest.xml'),
  );
}, 180_000);

afterAll(() => rmSync(dir, { recursive: true, force: true }));

test('the app asks Android for no more than it uses', () => {
  const permissions = manifest.manifest['uses-permission']!.map(({ $ }) => $ as Record<string, string>);
  const asked = permissions.filter((one) => one['tools:node'] !== 'remove');
  expect(asked.map((one) => one['android:name'].replace('android.permission.', '')).sort()).toEqual([
    'ACCESS_BACKGROUND_LOCATION',
    'ACCESS_COARSE_LOCATION',
    'ACCESS_FINE_LOCATION',
    'CAMERA',
    'FOREGROUND_SERVICE',
    'FOREGROUND_SERVICE_LOCATION',
    'INTERNET',
    'MODIFY_AUDIO_SETTINGS',
    'POST_NOTIFICATIONS',
    'READ_EXTERNAL_STORAGE',
    'VIBRATE',
    'WRITE_EXTERNAL_STORAGE',
  ]);
});

test('a server without https is reached, and no backup takes the database off the phone', () => {
  const { $ } = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest);
  expect($).toMatchObject({ 'android:usesCleartextTraffic': 'true', 'android:allowBackup': 'false' });
});

test('a scanner or keyboard that connects, or a turned phone, does not rebuild the screens', () => {
  const { $ } = AndroidConfig.Manifest.getMainActivityOrThrow(manifest);
  const kept = ['keyboard', 'keyboardHidden', 'navigation', 'touchscreen', 'orientation', 'screenSize', 'uiMode'];
  expect($['android:configChanges']!.split('|')).toEqual(expect.arrayContaining(kept));
});
