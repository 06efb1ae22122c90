import { chooseFile } from './files.web';
import { phone } from './phone.web';

export type Picture = { uri: string; width: number; height: number };

const PENDING = 'pending_capture';

export const askCamera = async () => true;
export const askGallery = async () => true;

async function choose(capture?: string): Promise<Picture | null> {
  const file = await chooseFile('image/*', capture);
  if (!file) return null;
  const { width, height } = await createImageBitmap(file);
  return { uri: URL.createObjectURL(file), width, height };
}

export async function capture(_: { quality: number }): Promise<Picture | null> {
  const picture = await choose('environment');
  if (!picture || !phone.endsInCamera) return picture;
  sessionStorage.setItem(PENDING, JSON.stringify(await encodeJpeg(picture, { width: 800, quality: 0.7 })));
  location.reload();
  return new Promise(() => {});
}

export const pickPicture = (_: { quality: number }) => choose();

export async function pendingCapture(): Promise<Picture | null> {
  const kept = sessionStorage.getItem(PENDING);
  sessionStorage.removeItem(PENDING);
  return kept && JSON.parse(kept);
}

type Encoding = { width?: number; height?: number; quality: number; base64?: boolean };

export async function encodeJpeg(picture: Picture, { width, height, quality, base64 }: Encoding) {
  const scale = width ? width / picture.width : height ? height / picture.height : 1;
  const size = { width: Math.round(picture.width * scale), height: Math.round(picture.height * scale) };
  const image = new Image();
  image.src = picture.uri;
  await image.decode();
  const canvas = Object.assign(document.createElement('canvas'), size);
  canvas.getContext('2d')?.drawImage(image, 0, 0, size.width, size.height);
  const uri = canvas.toDataURL('image/jpeg', quality);
  return { uri, ...size, ...(base64 && { base64: uri.split(',')[1] }) };
}
