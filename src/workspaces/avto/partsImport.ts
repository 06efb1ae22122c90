import { changesState } from '@/core/booked';
import { type PickedFile, uploadFile } from '@/core/files';
import { uploadLimit } from '@/core/upload';
import { PARTS_IMPORT_PATH, type PartsImport } from './parts';

type Sent = { file: PickedFile; supplier: string | null };
const upload = ({ file, supplier }: Sent, dryRun: boolean) =>
  uploadFile<PartsImport>(PARTS_IMPORT_PATH, file, 'file', {
    dry_run: String(dryRun),
    ...(supplier && { supplier_id: supplier }),
  });

/** Tells what an import would do. */
export const checkImport = (sent: Sent) => upload(sent, true);

/** `created`: how many new parts the check has found. Once they are there, another check finds none. */
const write = changesState({
  kind: 'avto_parts_import',
  decides: false,
  of: (sent: Sent & { created: number }) => ({ id: `${sent.file.name} ${sent.file.size}`, sent }),
  read: ({ sent }) => upload(sent, true),
  reached: (now, { created }) => created > 0 && now?.created === 0,
  send: (sent) => upload(sent, false),
  limit: ({ file }) => uploadLimit(file.size),
});
export async function importParts(sent: Sent, checked: PartsImport): Promise<PartsImport> {
  const answer = await write({ ...sent, created: checked.created });
  return answer && !answer.dry_run ? answer : { ...checked, dry_run: false };
}
