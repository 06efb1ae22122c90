import { getDocumentAsync } from 'expo-document-picker';
import { File, FileMode, Paths } from 'expo-file-system';
import { isAvailableAsync, shareAsync } from 'expo-sharing';
import { Share } from 'react-native';

export type PickedFile = { uri: string; name: string; mimeType: string; size?: number };
export type FilePart = { uri: string; name: string; type: string };

function emptyCacheFile(name: string) {
  const file = new File(Paths.cache, name.replace(/[[\]|]/g, '_')); // an address of a file can't hold them
  if (file.exists) file.delete();
  return file;
}

/** Downloads into the cache and gives the file's address; an answer outside 2xx fails and leaves no file. */
export async function download(url: string, name: string, headers: Record<string, string>): Promise<string> {
  const target = emptyCacheFile(name);
  try {
    // The plain download gives up when the server is silent for ten seconds, which a large export is.
    const file = await File.createDownloadTask(url, target, { headers }).downloadAsync();
    if (!file) throw new Error('the download was stopped');
    return file.uri;
  } catch (e) {
    if (target.exists) target.delete(); // a broken transfer leaves its first part behind
    throw e;
  }
}

export async function writeCache(name: string, data: string | Uint8Array, encoding: 'utf8' | 'base64' = 'utf8') {
  const file = emptyCacheFile(name);
  file.create();
  if (typeof data === 'string') file.write(data, { encoding });
  else file.write(data);
  return file.uri;
}

export const readText = (uri: string): Promise<string> => new File(uri).text();

export const readBase64 = (uri: string): Promise<string> => new File(uri).base64();

/** The first bytes, a character each. */
export async function readStart(uri: string, length: number): Promise<string> {
  const handle = new File(uri).open(FileMode.ReadOnly);
  try {
    return String.fromCharCode(...handle.readBytes(length));
  } finally {
    handle.close();
  }
}

export async function deleteFile(uri: string) {
  const file = new File(uri);
  if (file.exists) file.delete();
}

/** Where a file lies that outlasts the cache; null when there is none of that name. */
export function storedFile(name: string): string | null {
  const file = new File(Paths.document, name);
  return file.exists ? file.uri : null;
}

/** Moves a file from the cache to where it lasts, in place of an older one. */
export async function storeFile(uri: string, name: string): Promise<string> {
  const target = new File(Paths.document, name);
  if (target.exists) target.delete();
  await new File(uri).move(target);
  return target.uri;
}

export async function dropStoredFiles(prefix: string) {
  for (const one of Paths.document.list()) if (one instanceof File && one.name.startsWith(prefix)) one.delete();
}

export const canShare = (): Promise<boolean> => isAvailableAsync();
/** Without a type the phone tells it by the name's end. */
export const shareFile = (uri: string, mimeType?: string): Promise<void> => shareAsync(uri, { mimeType });

export async function shareText(text: string, title?: string) {
  await Share.share({ message: text, title });
}

export async function pickDocument(types: string[]): Promise<PickedFile | null> {
  const answer = await getDocumentAsync({ type: types, copyToCacheDirectory: true });
  const file = answer.canceled ? undefined : answer.assets[0];
  return file ? { uri: file.uri, name: file.name, mimeType: file.mimeType ?? '', size: file.size } : null;
}

/** The app's `fetch` takes no file by its address; it asks the part for its bytes when the form is sent. */
export async function appendFile(form: FormData, field: string, { uri, name, type }: FilePart) {
  form.append(field, { name, type, bytes: () => new File(uri).bytes() } as unknown as Blob);
}
