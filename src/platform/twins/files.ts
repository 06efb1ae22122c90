import { phone } from './phone';

export type PickedFile = { uri: string; name: string; mimeType: string; size?: number };
export type FilePart = { uri: string; name: string; type: string };

const keep = (name: string, data: string | Uint8Array) => {
  const uri = `file:///cache/${name}`;
  phone.files[uri] = data;
  return uri;
};

export async function download(url: string, name: string, headers: Record<string, string>) {
  const response = await fetch(url, { headers });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return keep(name, new Uint8Array(await response.arrayBuffer()));
}

export const writeCache = async (name: string, data: string | Uint8Array, encoding: 'utf8' | 'base64' = 'utf8') =>
  keep(name, typeof data === 'string' && encoding === 'base64' ? new Uint8Array(Buffer.from(data, 'base64')) : data);
export const readText = async (uri: string) => Buffer.from(phone.files[uri] as string).toString('utf8');
export const readBase64 = async (uri: string) => Buffer.from(phone.files[uri] as string).toString('base64');
export const readStart = async (uri: string, length: number) =>
  Buffer.from(phone.files[uri] as string)
    .subarray(0, length)
    .toString('latin1');
export const deleteFile = async (uri: string) => void delete phone.files[uri];
const lasting = (name: string) => `file:///document/${name}`;
export const storedFile = (name: string) => (lasting(name) in phone.files ? lasting(name) : null);
export async function storeFile(uri: string, name: string) {
  phone.files[lasting(name)] = phone.files[uri];
  delete phone.files[uri];
  return lasting(name);
}
export async function dropStoredFiles(prefix: string) {
  for (const uri of Object.keys(phone.files)) if (uri.startsWith(lasting(prefix))) delete phone.files[uri];
}

export const canShare = async () => phone.canShare;
export const shareFile = async (uri: string, mimeType?: string) => void phone.shared.push({ uri, mimeType });
export const shareText = async (text: string) => void phone.shared.push({ text });
export async function pickDocument(_types: string[]) {
  if (phone.pickFails) throw new Error('Failed to read the selected document.');
  return phone.picked;
}

export async function appendFile(form: FormData, field: string, { uri, name, type }: FilePart) {
  form.append(field, new File([(phone.files[uri] ?? '') as BlobPart], name, { type }));
}
