import { useNavigation } from 'expo-router';
import { useEffect } from 'react';

/** Holds the screen while something is on its way: who went back now would not learn what has come of it. */
export function useStay(busy: boolean) {
  const navigation = useNavigation();
  useEffect(
    () =>
      navigation.addListener('beforeRemove', (event) => {
        if (busy && ['GO_BACK', 'POP'].includes(event.data.action.type)) event.preventDefault();
      }),
    [navigation, busy],
  );
}
