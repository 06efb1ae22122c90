import { hideAsync, preventAutoHideAsync } from 'expo-splash-screen';

export const keepSplash = () => void preventAutoHideAsync().catch(() => {});
export const hideSplash = () => void hideAsync().catch(() => {});
