import { BackHandler } from 'react-native';

/**
 * "Back" where the router leaves without asking the screen: on a phone that is the first screen, with which the app would
 * close. `answers` tells whether the screen has taken it. Gives the way to stop.
 */
export const onBack = (isFirst: () => boolean, answers: () => boolean) =>
  BackHandler.addEventListener('hardwareBackPress', () => isFirst() && answers()).remove;
