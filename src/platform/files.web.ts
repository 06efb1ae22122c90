import { showText } from './alert.web';

export type PickedFile = { uri: string; name: string; mimeType: string; size?: number };
export type FilePart = { uri: string; name: string; type: string };

// The cache directory: a blob address for each file name.
const cache = new Map<string, string>();
const nameOf = (uri: string) => [...cache].find(([, address]) => address === uri)?.[0] ?? 'file';

function keep(name: string, data: Blob) {
  const old = cache.get(name);
  if (old) URL.revokeObjectURL(old);
  const uri = URL.createObjectURL(data);
  cache.set(name, uri);
  return uri;
}

export async function download(url: string, name: string, headers: Record<string, string>): Promise<string> {
  const response = await fetch(url, { headers });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return keep(name, await response.blob());
}

export async function writeCache(name: string, data: string | Uint8Array, encoding: 'utf8' | 'base64' = 'utf8') {
  const base64 = typeof data === 'string' && encoding === 'base64';
  const bytes = base64 ? Uint8Array.from(atob(data), (c) => c.charCodeAt(0)) : data;
  return keep(name, new Blob([bytes as BlobPart]));
}

export const readText = async (uri: string): Promise<string> => (await fetch(uri)).text();

export async function readBase64(uri: string): Promise<string> {
  const reader = new FileReader();
  const data = await (await fetch(uri)).blob();
  return new Promise((resolve, reject) => {
    reader.onload = () => resolve(String(reader.result).replace(/^.*?,/, '')); // it comes with its type
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(data);
  });
}

export async function readStart(uri: string, length: number): Promise<string> {
  const data = await (await fetch(uri)).blob();
  return String.fromCharCode(...new Uint8Array(await data.slice(0, length).arrayBuffer()));
}

export async function deleteFile(uri: string) {
  cache.delete(nameOf(uri));
  URL.revokeObjectURL(uri);
}

// Lasts as long as the page.
const stored = new Map<string, string>();
export const storedFile = (name: string): string | null => stored.get(name) ?? null;
export async function storeFile(uri: string, name: string) {
  stored.set(name, uri);
  return uri;
}
export async function dropStoredFiles(prefix: string) {
  for (const name of [...stored.keys()]) if (name.startsWith(prefix)) stored.delete(name);
}

export const canShare = async () => true;

/** A browser has no share sheet for files: it saves them. */
export async function shareFile(uri: string, _mimeType?: string) {
  const link = document.createElement('a');
  link.href = uri;
  link.download = nameOf(uri);
  link.click();
}

export const shareText = async (text: string, title?: string) => showText(text, title);

/** The file that the user chooses; null when the chooser is closed without one. */
export function chooseFile(accept: string, capture?: string): Promise<File | null> {
  return new Promise((resolve) => {
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = accept;
    if (capture) input.setAttribute('capture', capture);
    input.onchange = () => resolve(input.files?.[0] ?? null);
    input.oncancel = () => resolve(null);
    input.click();
  });
}

export async function pickDocument(types: string[]): Promise<PickedFile | null> {
  const file = await chooseFile(types.join(','));
  return file && { uri: URL.createObjectURL(file), name: file.name, mimeType: file.type, size: file.size };
}

export async function appendFile(form: FormData, field: string, { uri, name, type }: FilePart) {
  const data = await (await fetch(uri)).blob();
  form.append(field, new File([data], name, { type }));
}
