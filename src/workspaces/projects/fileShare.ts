import { chooseFile, shareDownload } from '@/core/files';
import { prjFilePath } from './projectFiles';
import type { PrjFile } from './projects';

// Files of a project on their way between the phone and other apps.

const TYPES: Record<string, string> = {
  pdf: 'application/pdf',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  xls: 'application/vnd.ms-excel',
  csv: 'text/csv',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  doc: 'application/msword',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  txt: 'text/plain',
  zip: 'application/zip',
};
type Named = Pick<PrjFile, 'filename'> & { mime_type?: string | null };
/** What a file is, by its name when nobody has said so. */
export function mimeOf({ filename, mime_type }: Named): string {
  const extension = filename.split('.').at(-1)?.toLowerCase() ?? '';
  return mime_type || (Object.hasOwn(TYPES, extension) ? TYPES[extension] : 'application/octet-stream');
}

/** Opens the share sheet with a file. Of a name with folders only its end counts. */
export const shareProjectFile = (project: string, file: PrjFile) =>
  shareDownload(prjFilePath(project, file.id), file.filename.split(/[/\\]/).at(-1) ?? '', mimeOf(file));

/** A file of any type; null when the user has thought better of it. */
export async function pickAnyFile() {
  const file = await chooseFile(['*/*']);
  if (!file) return null;
  const { uri, name, mimeType, size } = file;
  return { uri, name, size, type: mimeOf({ filename: name, mime_type: mimeType }) };
}
