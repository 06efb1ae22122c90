import type { FilePart } from '@/platform/files';
import { del } from './api';
import { changesState, createsRecord } from './booked';
import { dropSent } from './heldFiles';
import { pathId } from './paths';
import { UnsureError } from './sendOnce';
import { uploadLimit, uploadPart } from './upload';

type Files<F> = {
  /** As `createsRecord` takes it. */
  kind: string;
  pathOf: (document: string) => string;
  list: (document: string, signal: AbortSignal) => Promise<readonly F[]>;
};

/** Adds files to a document and removes them: each once, also when the answer is lost. A new one never counts as the one before. */
export function keepsFiles<F extends { id: string; filename: string }>({ kind, pathOf, list }: Files<F>) {
  const upload = createsRecord({
    kind,
    of: ({ id }: { id: string; file: FilePart; more?: Record<string, string>; size?: number }) => id,
    list,
    same: ({ filename }, { file }) => filename === file.name, // a photo's name holds its moment
    name: ({ filename }) => filename,
    send: ({ id, file, more }) => uploadPart<F>(pathOf(id), file, 'file', more),
    limit: ({ size }) => uploadLimit(size),
  });
  const remove = changesState({
    kind: `${kind}_deletion`,
    decides: false,
    of: ({ id, fileId }: { id: string; fileId: string }) => ({ id: fileId, document: id }),
    read: async ({ id, document }, signal) => (await list(document, signal)).find((file) => file.id === id) ?? null,
    reached: (file) => file === null,
    send: ({ id, fileId }, signal) => del<void>(`${pathOf(id)}/${pathId(fileId)}`, undefined, { signal }),
  });
  return {
    /** `more`: what else is said of it, such as its kind. */
    upload: (id: string, { uri, name, type, size }: FilePart & { size?: number }, more?: Record<string, string>) => {
      const send = () => upload({ id, file: { uri, name, type }, size, ...(more && { more }) });
      return send().catch((e) => {
        if (!(e instanceof UnsureError && e.reason === 'earlier')) throw e;
        dropSent(e.sent);
        return Object(e.sent).file.uri === uri ? (e.found as F) : send();
      });
    },
    remove: (id: string, fileId: string) => remove({ id, fileId }),
  };
}
