import { useEffect, useRef } from 'react';
import { type PhotoPurpose, takePhoto, useRecoveredPhoto } from './photo';
import { useAuthStore } from './session';
import { dropStored, readStored, writeStored } from './stored';

const KEY = 'photo_form';
type Kept = { route: string; by: string | undefined; fields: unknown };
const me = () => useAuthStore.getState().claims?.sub;

/**
 * Takes a photo for a form. The system may end the app while the camera is open: until then the fields lie in the local
 * database, and `useRecoveredForm` gives them back.
 */
export async function takePhotoFor(purpose: PhotoPurpose, fields: object) {
  await writeStored(KEY, { route: purpose.route, by: me(), fields } satisfies Kept).catch(() => {});
  try {
    return await takePhoto(purpose);
  } finally {
    await dropStored(KEY).catch(() => {});
  }
}

/** Gives a form what was typed before the app ended under the camera, and the photo, where there is one. */
export function useRecoveredForm<F extends object>(
  route: string,
  { fields, photo }: { fields: (typed: F) => void; photo: Parameters<typeof useRecoveredPhoto>[1] },
) {
  const give = useRef(fields);
  useEffect(() => {
    give.current = fields;
  });
  useEffect(() => {
    const takeBack = async () => {
      const kept = await readStored<Kept>(KEY);
      if (kept?.route !== route || kept.by !== me()) return;
      await dropStored(KEY);
      give.current(kept.fields as F);
    };
    takeBack().catch(() => {});
  }, [route]);
  useRecoveredPhoto(route, photo);
}
