import { useEffect, useRef } from 'react';
import { i18n } from '@/i18n/i18n';
import { alert } from '@/platform/alert';
import { askCamera, capture, encodeJpeg, type Picture, pendingCapture } from '@/platform/camera';
import { deleteItem, getItem, setItem } from '@/platform/secureStore';
import { useAuthStore } from './session';

const PENDING = 'pending_photo_purpose';
const LONGEST_SIDE = 1600;

export type CapturedPhoto = { uri: string; name: string; type: 'image/jpeg'; base64?: string };
/** The screen that asks for a photo and the slot it is for; a photo whose capture outlives the app finds back by them. */
export type PhotoPurpose = { route: string; tag: string };
type PhotoOptions = { base64?: boolean };

/** A picture as the server takes it: at most 1600 pixels on its longer side, as JPEG. */
export async function shrink(picture: Picture, { base64 }: PhotoOptions = {}): Promise<CapturedPhoto> {
  const { width, height } = picture;
  const side =
    Math.max(width, height) <= LONGEST_SIDE ? {} : width >= height ? { width: LONGEST_SIDE } : { height: LONGEST_SIDE };
  const jpeg = await encodeJpeg(picture, { ...side, quality: 0.7, base64 });
  return {
    uri: jpeg.uri,
    name: `photo-${Date.now()}.jpg`,
    type: 'image/jpeg',
    ...(base64 && { base64: jpeg.base64 }),
  };
}

let cameraOpen = false;
const me = () => useAuthStore.getState().claims?.sub;

export async function takePhoto(purpose?: PhotoPurpose, options: PhotoOptions = {}): Promise<CapturedPhoto | null> {
  if (!(await askCamera())) {
    alert(i18n.t('mobile.courier.camera_denied', { context: 'android' }));
    return null;
  }
  cameraOpen = true;
  if (purpose) await setItem(PENDING, JSON.stringify({ ...purpose, opts: options, by: me() })).catch(() => {});
  let picture: Picture | null = null;
  try {
    picture = await capture({ quality: 0.8 });
  } catch {
    alert(i18n.t('mobile.avto.camera_failed'));
  }
  if (purpose) await deleteItem(PENDING).catch(() => {});
  cameraOpen = false;
  return picture && shrink(picture, options);
}

/** Who was taking the photo; nobody in a record that makes no sense. */
function authorOf(record: string): string | undefined {
  try {
    return JSON.parse(record).by;
  } catch {
    return undefined;
  }
}

let resumed: { by?: string; purpose: PhotoPurpose; photo: CapturedPhoto } | null = null;

/** The route of the screen whose photo was taken while the system had the app closed; the screen then gets the photo. */
export async function recoverPendingPhoto(): Promise<string | null> {
  if (cameraOpen) return null; // the record belongs to the capture that is under way
  try {
    const record = await getItem(PENDING);
    if (!record) return null;
    const by = authorOf(record);
    if (by && by !== me()) return null; // it waits for him: a colleague would send it in his own name
    await deleteItem(PENDING);
    const picture = await pendingCapture();
    if (!picture) return null;
    const { opts, by: _, ...purpose } = JSON.parse(record);
    resumed = { by, purpose, photo: await shrink(picture, opts) };
    return purpose.route;
  } catch {
    return null;
  }
}

/**
 * Hands a recovered photo to the screen that had asked for it, under the same route. Where several parts of a screen take
 * photos, each names how its tags begin.
 */
export function useRecoveredPhoto(route: string, handler: (tag: string, photo: CapturedPhoto) => void, begins = '') {
  const handle = useRef(handler);
  useEffect(() => {
    handle.current = handler;
  });
  useEffect(() => {
    if (resumed?.purpose.route !== route || !resumed.purpose.tag.startsWith(begins)) return;
    const { by, purpose, photo } = resumed;
    if (by && by !== me()) return; // the session of who took it has ended before this screen came
    resumed = null;
    handle.current(purpose.tag, photo);
  }, [route, begins]);
}
