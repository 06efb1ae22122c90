import { i18n } from '@/i18n/i18n';
import { alert } from '@/platform/alert';
import {
  canShare,
  deleteFile,
  download,
  type PickedFile,
  pickDocument,
  readStart,
  readText,
  shareFile,
  writeCache,
} from '@/platform/files';
import { api, NoAnswerError, refreshSession } from './api';
import { serverUrl } from './server';
import { useAuthStore } from './session';
import { uploadPart } from './upload';

export const XLSX = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
export const PDF = 'application/pdf';
const SHEETS = [XLSX, 'application/vnd.ms-excel', 'text/csv', 'text/comma-separated-values']; // the last as Android says it

/** One name in the cache directory, whatever the document's number holds: "2026/15.pdf" becomes "2026-15.pdf". */
export const fileName = (name: string) => name.replace(/[/\\]/g, '-').replace(/^\.*$/, 'file');

/** The page of a Wi-Fi that wants a sign-in first comes as a success. */
async function refusePage(uri: string) {
  if (!/^[^<]{0,9}(<\?xml[^>]*>\s*)?<(!doctype )?(html|head|meta|script|body)/i.test(await readStart(uri, 200)))
    return uri;
  await deleteFile(uri);
  throw new NoAnswerError('a web page came in place of the file');
}

/** A download tells a refusal only by its text. When the token had run out, it is tried once more with a new one. */
async function fetchFile(path: string, name: string, headers?: Record<string, string>): Promise<string> {
  const get = async () => {
    const { accessToken } = useAuthStore.getState();
    const uri = await download(serverUrl(path), fileName(name), {
      ...(accessToken && { Authorization: `Bearer ${accessToken}` }),
      ...headers,
    });
    return refusePage(uri);
  };
  const { accessToken } = useAuthStore.getState();
  try {
    return await get();
  } catch (e) {
    if (!accessToken || !/\b401\b/.test(String(e))) throw e;
    const renewed = useAuthStore.getState().accessToken !== accessToken || (await refreshSession()) === 'renewed';
    if (!renewed) throw e;
    return get();
  }
}

/** Writes a file on the phone and hands it over; nothing happens where nothing can be shared. */
export async function shareNew(name: string, data: string | Uint8Array, mimeType: string) {
  const uri = await writeCache(fileName(name), data);
  if (await canShare()) await shareFile(uri, mimeType);
}

/** Downloads a file of the server and opens the share sheet with it; null for a type that nobody knows. */
export async function shareDownload(path: string, name: string, mimeType: string | null = XLSX) {
  const uri = await fetchFile(path, name, { 'X-Client-Channel': 'mobile' });
  if (await canShare()) await shareFile(uri, mimeType ?? undefined);
}

export const shareExcel = (path: string, name: string) => shareDownload(path, `${name}.xlsx`);

export const downloadPdf = (path: string, name: string) => fetchFile(path, name);

export async function sharePdf(path: string, name: string) {
  const uri = await downloadPdf(path, name);
  if (await canShare()) await shareFile(uri, PDF);
}

export async function shareZip(path: string, name: string) {
  const uri = await fetchFile(path, name);
  if (await canShare()) await shareFile(uri, 'application/zip');
}

export type { PickedFile };

/**
 * A file of the user's choice; null when he has thought better of it. He is told of one that the phone can't read, such as one
 * that lies in a cloud while there is no network.
 */
export async function chooseFile(types: string[]): Promise<PickedFile | null> {
  try {
    return await pickDocument(types);
  } catch {
    alert(i18n.t('mobile.common.file_unread'));
    return null;
  }
}

/** The same for a table. */
export async function pickFile(types: string[] = SHEETS): Promise<PickedFile | null> {
  const file = await chooseFile(types);
  return file && { ...file, mimeType: file.mimeType || XLSX };
}

export const uploadFile = <T = unknown>(
  path: string,
  file: PickedFile,
  field = 'file',
  extra: Record<string, string> = {},
) => uploadPart<T>(path, { uri: file.uri, name: file.name, type: file.mimeType }, field, extra);

/** Sends a file as it is: the text of a JSON file as the request itself, any other one as an upload. */
export const sendFile = async <T>(path: string, file: PickedFile) =>
  /\.json$/i.test(file.name)
    ? api<T>(path, { method: 'POST', body: await readText(file.uri) })
    : uploadFile<T>(path, file);
