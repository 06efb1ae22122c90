import { useEffect } from 'react';
import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { randomUUID } from '@/platform/device';
import { deleteFile, type FilePart, storedFile, storeFile } from '@/platform/files';
import { actingUser } from './outbox';
import { takePhoto, useRecoveredPhoto } from './photo';
import { currentSession, inScope } from './scope';
import { UnsureError } from './sendOnce';
import { useAuthStore } from './session';
import { dropStored, writeStored } from './stored';

/*
 * Photos and files on their way to the server. One that could not be sent is not lost: it waits, with what it is for, until
 * it is sent or removed, also while its screen is closed, after the end of the app, or when a colleague has signed in, who
 * doesn't see it.
 *
 *   const send = (one: HeldFile) => act('photo', () => sendHeld(one, () => upload(id, one.file, one.purpose)));
 *   const snap = useHeldPhotos(route, send);
 *
 * `ui/heldFiles` shows those that wait.
 */

export type HeldFile = {
  key: string;
  /** The id of the user who added it. */
  by: string;
  /** The record it is for, by the address of its card. */
  place: string;
  /** What it is for there, such as "receipt". */
  purpose: string;
  file: FilePart & { size?: number };
  sending: boolean;
};

const useHeld = create<readonly HeldFile[]>(() => []);

// The file lies where the system doesn't clear it, and what it is for in the local database, under its user.
const fileOf = (key: string) => `held-${key}`;
const noteOf = (by: string, key = '') => `held|${by}|${key}`;

function drop(gone: (one: HeldFile) => boolean) {
  for (const { by, key, file } of useHeld.getState().filter(gone)) {
    deleteFile(file.uri).catch(() => {});
    dropStored(noteOf(by, key)).catch(() => {});
  }
  useHeld.setState((all) => all.filter((one) => !gone(one)), true);
}
const mark = (key: string, sending: boolean) =>
  useHeld.setState((all) => all.map((one) => (one.key === key ? { ...one, sending } : one)), true);

let restored = ''; // the session that has them back

/** Brings back what waited when the app ended. Nothing is sent by itself: the server may have it. */
async function restore(user: string) {
  const session = currentSession();
  if (session === restored) return;
  restored = session;
  try {
    const [from, to] = [noteOf(user), noteOf(user, '~')];
    const notes = await inScope((tx) =>
      tx.all<{ value: string }>('SELECT value FROM meta WHERE key > ? AND key < ? ORDER BY rowid', from, to),
    );
    const held = new Set(useHeld.getState().map(({ key }) => key));
    const back: HeldFile[] = [];
    for (const one of notes.map(({ value }): HeldFile => JSON.parse(value))) {
      const uri = storedFile(fileOf(one.key));
      if (held.has(one.key)) continue;
      if (uri) back.push({ ...one, file: { ...one.file, uri } });
      else dropStored(noteOf(user, one.key)).catch(() => {});
    }
    useHeld.setState((all) => [...back, ...all], true);
  } catch {
    restored = ''; // the next screen tries again
  }
}

/** The user's own of one place, the oldest first. */
export function useHeldFiles(place: string) {
  const user = useAuthStore((s) => s.claims?.sub ?? '');
  useEffect(() => void restore(user), [user]);
  return useHeld(useShallow((all) => all.filter((one) => one.place === place && one.by === user)));
}

/** Takes the file over: from then on it lies elsewhere. */
export async function holdFile(place: string, { uri, name, type, size }: HeldFile['file'], purpose = '') {
  const [key, by] = [randomUUID(), actingUser()];
  const stored = await storeFile(uri, fileOf(key)).catch(() => uri); // it then waits until the app ends
  const one: HeldFile = { key, by, place, purpose, file: { uri: stored, name, type, size }, sending: false };
  useHeld.setState((all) => [...all, one], true);
  writeStored(noteOf(by, key), one).catch(() => {});
  return one;
}

/** The file of a write that has arrived after all. */
export function dropSent(sent: unknown) {
  const { file } = Object(sent);
  if (file) drop((one) => one.file.uri === file.uri);
}

/** Sends it by `work`; once that has succeeded it is held no longer. */
export async function sendHeld<A>({ key }: HeldFile, work: () => Promise<A>): Promise<A> {
  mark(key, true);
  try {
    const answer = await work();
    drop((one) => one.key === key);
    return answer;
  } catch (e) {
    mark(key, false);
    if (e instanceof UnsureError) {
      const { settle } = e;
      if (e.reason === 'earlier') dropSent(e.sent);
      e.settle = async (how) => {
        const isThere = (await settle?.(how)) === true;
        if (isThere) dropSent(e.settled);
        return isThere;
      };
    }
    throw e;
  }
}

/**
 * Takes a photo for a record, by what it is for. `send` also gets the one whose capture has outlived the app. Where several
 * parts of a screen take photos, each names how its purposes begin.
 */
export function useHeldPhotos(route: string, send: (one: HeldFile) => unknown, begins = '') {
  const add = async (purpose: string, photo: HeldFile['file']) => send(await holdFile(route, photo, purpose));
  useRecoveredPhoto(route, (purpose, photo) => void add(purpose, photo), begins);
  return async (purpose: string) => {
    const photo = await takePhoto({ route, tag: purpose });
    if (photo) await add(purpose, photo);
  };
}

export const removeHeld = ({ key }: HeldFile) => drop((one) => one.key === key);
