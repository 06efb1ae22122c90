import { post } from '@/core/api';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { within } from '@/core/timeLimit';
import { i18n } from '@/i18n/i18n';
import * as updates from '@/platform/backgroundPosition';
import * as phone from '@/platform/position';

export const COURIER_LOCATION_TASK = 'tarquen-courier-location';

/** One position as the server takes it. */
type PositionFix = { lat: string; lng: string; accuracy_m?: string; speed_kmh?: string };

let interval = 45_000;
let lastSend = 0;
let pending: PositionFix | null = null; // the newest position that did not reach the server
let shift = 0; // counts the shifts: a report that fails after its own has ended is not kept
let restarted = false;

const place = ({ latitude, longitude }: phone.LatLng) => ({ lat: latitude.toFixed(6), lng: longitude.toFixed(6) });
const sentLately = () => Math.abs(Date.now() - lastSend) < 0.8 * interval; // the clock may have been set back

async function report(fix: PositionFix) {
  const during = shift;
  try {
    await post('/courier/location', fix);
    pending = null;
    lastSend = Date.now();
  } catch {
    if (during === shift) pending = fix;
  }
}

// Defined as soon as the app loads: the system may start the app only to hand it positions.
updates.defineTask(COURIER_LOCATION_TASK, async (fixes) => {
  const stores = [useAuthStore.getState(), useServerStore.getState()];
  await Promise.all(stores.map((s) => s.hydrated || s.restore())).catch(() => {});
  if (!useAuthStore.getState().accessToken) return stopTracking();
  const fix = fixes.at(-1);
  if (!fix || (sentLately() && !pending)) return;
  await report({
    ...place(fix),
    ...(fix.accuracy !== null && { accuracy_m: fix.accuracy.toFixed(0) }),
    ...(fix.speed !== null && fix.speed >= 0 && { speed_kmh: (fix.speed * 3.6).toFixed(1) }),
  });
});

export const isTracking = (): Promise<boolean> => updates.isRunning(COURIER_LOCATION_TASK).catch(() => false);
export const hasBackgroundPermission = (): Promise<boolean> => updates.backgroundGranted().catch(() => false);

async function startUpdates() {
  if (await isTracking()) return;
  await updates.start(COURIER_LOCATION_TASK, {
    interval,
    title: 'Tarquen ERP',
    body: i18n.t('mobile.courier.tracking_note'),
    color: '#5B3FE5',
  });
}

export async function startTracking({ askBackground = false } = {}): Promise<'denied' | 'background_denied' | 'ok'> {
  if (!(await phone.askPosition())) return 'denied';
  let background = await updates.backgroundGranted();
  if (!background && askBackground) background = await updates.askBackground();
  await startUpdates(); // without the background permission positions go out while the app is in use
  return background ? 'ok' : 'background_denied';
}

/** For a shift that is already on: false when the phone gives no positions. */
export async function resumeTracking(): Promise<boolean> {
  if (!(await phone.positionGranted().catch(() => false))) return false;
  if (!restarted) {
    restarted = true; // once a process: the updates then carry its interval and its language
    await updates.stop(COURIER_LOCATION_TASK).catch(() => {});
  }
  await startUpdates();
  return true;
}

export async function stopTracking() {
  shift++;
  pending = null; // no position of a finished shift is sent later
  if (await isTracking()) await updates.stop(COURIER_LOCATION_TASK).catch(() => {});
}

export function setTrackingInterval(seconds?: number | null) {
  if (seconds && seconds >= 15 && seconds <= 120) interval = seconds * 1000;
}

export async function currentFix(): Promise<{ lat: number; lng: number } | null> {
  try {
    if (!(await phone.positionGranted())) return null;
    const fix = (await phone.lastFix(120_000)) ?? (await within(4_000, phone.currentFix('balanced')));
    return fix && { lat: fix.latitude, lng: fix.longitude };
  } catch {
    return null;
  }
}

export async function flushPendingLocation() {
  if (pending) await report(pending);
}

/** Keeps reports coming on phones that hold back background positions. Gives the function that ends it. */
export function startHeartbeat(): () => void {
  const step = async () => {
    if (!(await isTracking()) || sentLately()) return;
    const fix = await currentFix();
    if (fix) await report(place({ latitude: fix.lat, longitude: fix.lng }));
    else await flushPendingLocation();
  };
  step();
  const timer = setInterval(step, Math.max(15_000, interval / 3));
  return () => clearInterval(timer);
}
