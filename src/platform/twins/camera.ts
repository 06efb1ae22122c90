import { phone } from './phone';

export type Picture = { uri: string; width: number; height: number };

export const askCamera = async () => phone.cameraAllowed;
export const askGallery = async () => phone.cameraAllowed;
export async function capture(_: { quality: number }): Promise<Picture | null> {
  if (phone.cameraFails) throw new Error('no camera');
  return phone.picture;
}
export const pickPicture = async (_: { quality: number }) => phone.picture;
export async function pendingCapture() {
  const picture = phone.pending;
  phone.pending = null;
  return picture;
}
export async function encodeJpeg(
  picture: Picture,
  to: { width?: number; height?: number; quality: number; base64?: boolean },
) {
  phone.encoded.push(to);
  const scale = to.width ? to.width / picture.width : to.height ? to.height / picture.height : 1;
  const jpeg = { uri: `${picture.uri}.jpg`, width: picture.width * scale, height: picture.height * scale };
  return { ...jpeg, ...(to.base64 && { base64: 'anBlZw==' }) };
}
