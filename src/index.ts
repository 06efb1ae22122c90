import '@/core/quickRouter'; // before the router starts
import '@/i18n/redrawn'; // before the first component
import '@/platform/back'; // before the router hears of the browser's
import 'expo-router/entry';
import '@/workspaces/services'; // here, as no layout loads when the system starts the app only to hand it positions
