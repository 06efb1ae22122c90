import type { ExpoConfig } from 'expo/config';
import { version } from './package.json';

// MAPS_KEY: the key of the Android map; without it the app shows lists in place of maps.
// SUGGESTED_API_BASE: the server address that the connect screen offers at first.
const { MAPS_KEY = '', SUGGESTED_API_BASE = 'https://erp.tarquen.example/api' } = process.env;

const config: ExpoConfig = {
  name: 'Tarquen ERP',
  slug: 'tarquen-erp',
  scheme: 'tarquen',
  version,
  orientation: 'portrait',
  userInterfaceStyle: 'light',
  icon: './assets/icon.png',
  platforms: ['android', 'web'],
  android: {
    package: 'az.tarquen.erp',
    allowBackup: false, // a restored outbox would be sent twice
    adaptiveIcon: { foregroundImage: './assets/adaptive-icon.png', backgroundColor: '#FFFFFF' },
    config: MAPS_KEY ? { googleMaps: { apiKey: MAPS_KEY } } : undefined,
  },
  web: { bundler: 'metro', output: 'single', favicon: './assets/favicon.png' },
  plugins: [['expo-router', { asyncRoutes: { web: true, android: false, default: 'development' } }]],
  experiments: { typedRoutes: true, reactCompiler: true },
  extra: { maps: Boolean(MAPS_KEY), suggestedApiBase: SUGGESTED_API_BASE.replace(/\/+$/, '') },
};
export default config;
