import { appendFile, type FilePart } from '@/platform/files';
import { api } from './api';

/** How long a file may take on a bad line: ten bytes a millisecond. Without its size it counts as a photo. */
export const uploadLimit = (size = 0): number => 120_000 + size / 10;

/** Sends one file, and further fields as text, to a server path. */
export async function uploadPart<T = unknown>(
  path: string,
  file: FilePart,
  field = 'file',
  extra: Record<string, string> = {},
) {
  const form = new FormData();
  await appendFile(form, field, file);
  for (const [name, value] of Object.entries(extra)) form.append(name, value);
  return api<T>(path, { method: 'POST', body: form });
}
