import { type NativeStackNavigationOptions, useNavigation } from 'expo-router';
import { useLayoutEffect } from 'react';

/** The title and the buttons of the screen's header, as the screen draws them last. */
export function useHeader(options: NativeStackNavigationOptions) {
  const navigation = useNavigation();
  useLayoutEffect(() => navigation.setOptions(options), [navigation, options]);
}
