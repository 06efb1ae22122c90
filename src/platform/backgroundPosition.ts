import * as Location from 'expo-location';
import * as TaskManager from 'expo-task-manager';
import { type Fix, fixOf } from './position';

/** The system may wake the task into a process in which no screen has started, so define it when the app loads. */
export function defineTask(name: string, onFixes: (fixes: Fix[]) => Promise<void>) {
  TaskManager.defineTask<{ locations?: Location.LocationObject[] }>(name, async ({ data, error }) => {
    if (!error && data?.locations?.length) await onFixes(data.locations.map(fixOf));
  });
}

export const backgroundGranted = async () => (await Location.getBackgroundPermissionsAsync()).granted;
export const askBackground = async () => (await Location.requestBackgroundPermissionsAsync()).granted;

type Options = { interval: number; title: string; body: string; color?: string };

/** Reports positions until stopped, also with the app closed, under a notice that the user sees. */
export function start(name: string, { interval, title, body, color }: Options) {
  return Location.startLocationUpdatesAsync(name, {
    accuracy: Location.Accuracy.High,
    timeInterval: interval,
    distanceInterval: 0,
    deferredUpdatesInterval: interval,
    foregroundService: { notificationTitle: title, notificationBody: body, notificationColor: color },
  });
}

export const stop = (name: string) => Location.stopLocationUpdatesAsync(name);
export const isRunning = (name: string) => Location.hasStartedLocationUpdatesAsync(name);
