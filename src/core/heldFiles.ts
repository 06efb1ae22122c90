import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import type { FilePart } from '@/platform/files';
import { actingUser } from './outbox';
import { takePhoto, useRecoveredPhoto } from './photo';
import { UnsureError } from './sendOnce';
import { useAuthStore } from './session';

/*
 * Photos and files on their way to the server. One that could not be sent is not lost: it waits, with what it is for, until
 * it is sent or removed, also while its screen is closed or a colleague has signed in, who doesn't see it.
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

const drop = (gone: (one: HeldFile) => boolean) => useHeld.setState((all) => all.filter((one) => !gone(one)), true);
const mark = (key: string, sending: boolean) =>
  useHeld.setState((all) => all.map((one) => (one.key === key ? { ...one, sending } : one)), true);

/** The user's own of one place, the oldest first. */
export function useHeldFiles(place: string) {
  const user = useAuthStore((s) => s.claims?.sub ?? '');
  return useHeld(useShallow((all) => all.filter((one) => one.place === place && one.by === user)));
}

let count = 0;
export function holdFile(place: string, { uri, name, type, size }: HeldFile['file'], purpose = ''): HeldFile {
  const file = { uri, name, type, size };
  const one = { key: `${++count}`, by: actingUser(), place, purpose, file, sending: false };
  useHeld.setState((all) => [...all, one], true);
  return one;
}

/** The file of a write that has arrived after all. */
function dropSent(sent: unknown) {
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
      e.settle = async () => {
        const isThere = (await settle?.()) === true;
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
  useRecoveredPhoto(route, (purpose, photo) => void send(holdFile(route, photo, purpose)), begins);
  return async (purpose: string) => {
    const photo = await takePhoto({ route, tag: purpose });
    if (photo) await send(holdFile(route, photo, purpose));
  };
}

export const removeHeld = ({ key }: HeldFile) => drop((one) => one.key === key);
