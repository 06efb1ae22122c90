/*
 * Gets a photo from the camera or the gallery, after asking the user which. Both ways end in a
 * CapturedPhoto or null, so callers need no error handling for a source that fails.
 */
import { i18n } from '@/i18n/i18n';
import { alert } from '@/platform/alert';
import { pickPicture } from '@/platform/camera';
import { type CapturedPhoto, shrink, takePhoto } from './photo';

/** A picture from the phone's gallery, as the server takes it. */
export async function fromLibrary(): Promise<CapturedPhoto | null> {
  let picture: Awaited<ReturnType<typeof pickPicture>>;
  try {
    picture = await pickPicture({ quality: 0.8 });
  } catch {
    // Whatever made the picker fail, the user sees this one message and the caller gets null.
    alert(i18n.t('mobile.inv2.photo.gallery_denied'));
    return null;
  }
  return picture && shrink(picture);
}

type Texts = { title: string; camera: string; gallery: string };
const usual = (): Texts => ({
  title: i18n.t('mobile.inv2.photo.choose_title'),
  camera: i18n.t('mobile.inv2.photo.camera'),
  gallery: i18n.t('mobile.inv2.photo.gallery'),
});

/** A new picture or one from the gallery, as the user chooses. */
export function choosePicture({ title, camera, gallery } = usual()): Promise<CapturedPhoto | null> {
  return new Promise((resolve) => {
    // Builds a button's handler, so that nothing opens before the press. A source that fails
    // resolves to null like a cancel; otherwise the promise would stay pending.
    const from = (source: () => Promise<CapturedPhoto | null>) => () =>
      source()
        .catch(() => null)
        .then(resolve);
    alert(title, undefined, [
      { text: camera, onPress: from(takePhoto) },
      { text: gallery, onPress: from(fromLibrary) },
      { text: i18n.t('common.cancel'), style: 'cancel', onPress: () => resolve(null) },
    ]);
  });
}
