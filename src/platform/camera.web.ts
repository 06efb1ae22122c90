import { chooseFile } from './files.web';

export type Picture = { uri: string; width: number; height: number };

const PENDING = 'pending_capture'; // survives a reload, as a capture survives the end of the app on a phone

export const askCamera = async () => true;
export const askGallery = async () => true;

async function draw(source: string, width: number, height: number, quality: number): Promise<string> {
  const image = new Image();
  image.src = source;
  await image.decode();
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  canvas.getContext('2d')?.drawImage(image, 0, 0, width, height);
  return canvas.toDataURL('image/jpeg', quality);
}

async function choose(capture?: string): Promise<Picture | null> {
  const file = await chooseFile('image/*', capture);
  if (!file) return null;
  const { width, height } = await createImageBitmap(file);
  return { uri: URL.createObjectURL(file), width, height };
}

export async function capture(_: { quality: number }): Promise<Picture | null> {
  const picture = await choose('environment');
  if (picture) {
    const { width, height } = picture;
    sessionStorage.setItem(
      PENDING,
      JSON.stringify({ uri: await draw(picture.uri, width, height, 0.5), width, height }),
    );
    setTimeout(() => sessionStorage.removeItem(PENDING), 2000);
  }
  return picture;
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
  const uri = await draw(picture.uri, size.width, size.height, quality);
  return { uri, ...size, ...(base64 && { base64: uri.split(',')[1] }) };
}
