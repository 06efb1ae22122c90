import { useLayoutEffect, useRef, useState } from 'react';
import { ApiError } from '@/core/api';
import type { FilePart } from '@/platform/files';
import { useFresh } from '@/ui/useFresh';
import {
  deleteAttachment,
  fetchAttachments,
  type SettlementAttachment,
  type SettlementDetail,
  uploadAttachment,
} from '../settlements';

const isSignature = ({ kind }: SettlementAttachment) => kind === 'signature';
export const isGone = (e: unknown) => e instanceof ApiError && e.status === 404;

/** The photo of the shelf and the customer's signature, which counts only for the figures that it was given for. */
export function useProofs({ id, attachments }: SettlementDetail, figures: string) {
  const owner = { settlement: id };
  const remove = (file: string) =>
    deleteAttachment(owner, file).catch((e) => {
      if (!isGone(e)) throw e;
    });
  const replaced = useRef<string | null>(null); // the signature that a new one takes the place of
  const load = async () => {
    const now = await fetchAttachments(owner);
    const old = replaced.current;
    if (!old || !now.some((one) => isSignature(one) && one.id !== old)) return now;
    await remove(old);
    replaced.current = null;
    return now.filter((one) => one.id !== old);
  };
  const { data, error, setData } = useFresh(attachments ? load : null);
  const files = data ?? attachments ?? null;
  const newest = useRef(files); // a camera or an upload takes longer than a drawing of the page
  useLayoutEffect(() => {
    newest.current = files;
  }, [files]);
  const put = (now: SettlementAttachment[]) => {
    newest.current = now;
    setData(now);
  };
  const photoOf = (all: typeof files) => all?.find((file) => file.kind === 'shelf_photo');
  const signature = files?.find(isSignature);

  // One that comes with the settlement counts for the figures as loaded.
  const [signedFor, setSignedFor] = useState<string | null>(null);
  if (signature && signedFor === null) setSignedFor(figures);
  const counts = signedFor === null || signedFor === figures;

  return {
    /** Null: the settlement has neither. */
    files,
    photo: photoOf(files),
    signature,
    /** It was given for the figures as they are. */
    isSigned: signature !== undefined && counts,
    /** Whether the customer has signed for these figures. A signature for others goes; throws when it can't be removed. */
    check: async () => {
      if (!files) return false;
      const now = error === null ? files : await load(); // the last look has failed
      const signatures = now.filter(isSignature);
      if (now !== files) put(now);
      if (signatures.length === 0 || counts) return signatures.length > 0;
      for (const one of signatures) await remove(one.id);
      put(now.filter((one) => !isSignature(one)));
      setSignedFor(null);
      return false;
    },
    /** The customer is about to sign for the figures as they are. */
    expect: () => {
      replaced.current = signature && counts ? signature.id : null;
      setSignedFor(figures);
    },
    keepPhoto: async (file: FilePart) => {
      const added = await uploadAttachment(owner, 'shelf_photo', file);
      const photo = photoOf(newest.current);
      const rest = newest.current?.filter((one) => one !== photo) ?? [];
      put([added, ...rest]);
      if (photo) await remove(photo.id).catch(() => {}); // the new one stands before it
    },
  };
}
