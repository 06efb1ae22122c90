import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import * as Picker from 'expo-image-picker';

export type Picture = { uri: string; width: number; height: number };

export const askCamera = async () => (await Picker.requestCameraPermissionsAsync()).granted;
export const askGallery = async () => (await Picker.requestMediaLibraryPermissionsAsync()).granted;

const first = (result: Picker.ImagePickerResult): Picture | null => {
  const asset = result.canceled ? undefined : result.assets[0];
  return asset ? { uri: asset.uri, width: asset.width, height: asset.height } : null;
};

const options = (quality: number): Picker.ImagePickerOptions => ({ mediaTypes: ['images'], quality, exif: false });

/** Null when the user cancels; fails when the camera cannot be opened. */
export const capture = async ({ quality }: { quality: number }) =>
  first(await Picker.launchCameraAsync(options(quality)));

export const pickPicture = async ({ quality }: { quality: number }) =>
  first(await Picker.launchImageLibraryAsync(options(quality)));

/** The capture that ended while the system had the app closed. */
export async function pendingCapture(): Promise<Picture | null> {
  const result = await Picker.getPendingResultAsync();
  return result && 'canceled' in result ? first(result) : null;
}

type Encoding = { width?: number; height?: number; quality: number; base64?: boolean };

export async function encodeJpeg(picture: Picture, { width, height, quality, base64 }: Encoding) {
  const work = ImageManipulator.manipulate(picture.uri);
  if (width || height) work.resize({ width, height });
  const image = await work.renderAsync();
  return image.saveAsync({ compress: quality, format: SaveFormat.JPEG, base64 });
}
