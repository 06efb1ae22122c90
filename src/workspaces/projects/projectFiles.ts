/*
 * Uploads files into a project and deletes them from it. Both operations go through the helpers of
 * `booked`, which are given a way to send and a way to look at what the project holds, so that a
 * result can be checked against the server's own list. That list is read out of the whole project,
 * which `fetchFiles` loads each time it is called.
 */
import { del } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { uploadLimit, uploadPart } from '@/core/upload';
import type { FilePart } from '@/platform/files';
import { type FileKind, fetchProject, type PrjFile, projectPath } from './projects';

const fetchFiles = async (project: string, signal?: AbortSignal) => (await fetchProject(project, signal)).files ?? [];

type Sent = FilePart & { size?: number };
type NewFile = { project: string; file: Sent; kind: FileKind; migration_item_id?: string };
const upload = createsRecord({
  kind: 'project_file',
  of: ({ project }: NewFile) => project,
  list: fetchFiles,
  // The same name under another kind is another file: `plan.pdf` as `spec` does not match
  // `plan.pdf` as `contract`. Size isn't compared.
  same: ({ filename, kind }, sent) => filename === sent.file.name && kind === sent.kind,
  name: ({ filename }) => filename,
  send: ({ project, file, kind, migration_item_id }) =>
    uploadPart<PrjFile>(`${projectPath(project)}/files/upload`, file, 'file', {
      kind,
      ...(migration_item_id && { migration_item_id }),
    }),
  limit: ({ file }) => uploadLimit(file.size),
});
/** `item`: the data that the file holds. */
export const uploadPrjFile = (project: string, { uri, name, type, size }: Sent, kind: FileKind, item?: string) =>
  upload({ project, file: { uri, name, type, size }, kind, ...(item && { migration_item_id: item }) });

export const prjFilePath = (project: string, id: string) => `${projectPath(project)}/files/${pathId(id)}/download`;

const remove = changesState({
  kind: 'project_file_deletion',
  decides: false,
  of: (file: { id: string; project: string }) => file,
  // A file that isn't found has to become null, since `reached` compares with null and would not
  // accept undefined.
  read: async ({ id, project }, signal) => (await fetchFiles(project, signal)).find((file) => file.id === id) ?? null,
  reached: (there) => there === null,
  send: ({ id, project }, signal) =>
    del<void>(`${projectPath(project)}/files/${pathId(id)}/remove`, undefined, { signal }),
});
export const removePrjFile = (project: string, id: string) => remove({ id, project });
