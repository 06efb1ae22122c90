import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidStyles } from 'expo/config-plugins';
import { version } from './package.json';

// MAPS_KEY: the key of the Android map; without it the app offers the phone's maps app in place of its own map.
// PUSH_CONFIG: the path of the google-services.json of your Firebase project; without it the phone gets no notifications.
// SUGGESTED_API_BASE: the server address that the connect screen offers at first.
const { MAPS_KEY = '', PUSH_CONFIG, SUGGESTED_API_BASE = 'https://erp.tarquen.example/api' } = process.env;

const VIOLET = '#5B3FE5';

const config: ExpoConfig = {
  name: 'Tarquen ERP',
  slug: 'tarquen-erp',
  scheme: 'tarquen',
  version,
  orientation: 'portrait',
  userInterfaceStyle: 'light',
  backgroundColor: '#F8F4ED',
  icon: './assets/icon.png',
  platforms: ['android', 'web'],
  android: {
    package: 'az.tarquen.erp',
    allowBackup: false, // it would copy the database off the phone, and a restored outbox would be sent twice
    adaptiveIcon: { foregroundImage: './assets/adaptive-icon.png', backgroundColor: VIOLET },
    googleServicesFile: PUSH_CONFIG || undefined,
    config: MAPS_KEY ? { googleMaps: { apiKey: MAPS_KEY } } : undefined,
    permissions: [
      'CAMERA',
      'VIBRATE',
      'POST_NOTIFICATIONS',
      'ACCESS_COARSE_LOCATION',
      'ACCESS_FINE_LOCATION',
      'ACCESS_BACKGROUND_LOCATION',
      'FOREGROUND_SERVICE',
      'FOREGROUND_SERVICE_LOCATION',
    ],
    blockedPermissions: ['android.permission.RECORD_AUDIO', 'android.permission.SYSTEM_ALERT_WINDOW'],
  },
  web: { bundler: 'metro', output: 'single', favicon: './assets/favicon.png' },
  plugins: [
    './plugins/android',
    ['expo-router', { asyncRoutes: 'development', sitemap: false }],
    ['expo-build-properties', { android: { usesCleartextTraffic: true } }], // a company may run its server without https
    ['expo-splash-screen', { image: './assets/splash.png', imageWidth: 120, backgroundColor: '#F8F4ED' }],
    ['expo-notifications', { icon: './assets/notification.png', color: VIOLET, defaultChannel: 'default' }],
    ['expo-location', { isAndroidBackgroundLocationEnabled: true, isAndroidForegroundServiceEnabled: true }],
    ['expo-camera', { barcodeScannerEnabled: true, recordAudioAndroid: false }],
    ['expo-image-picker', { microphonePermission: false }],
    'expo-secure-store',
    'expo-sqlite',
    ['expo-audio', { recordAudioAndroid: false, enableBackgroundPlayback: false }],
  ],
  experiments: { typedRoutes: true, reactCompiler: true },
  extra: { maps: Boolean(MAPS_KEY), suggestedApiBase: SUGGESTED_API_BASE.replace(/\/+$/, '') },
};

/** The colour of Android's own dialog buttons, cursors and text marks. */
export default withAndroidStyles(config, (android) => {
  const accent = { add: true, name: 'colorAccent', value: VIOLET, parent: AndroidConfig.Styles.getAppThemeGroup() };
  android.modResults = AndroidConfig.Styles.assignStylesValue(android.modResults, accent);
  return android;
});
