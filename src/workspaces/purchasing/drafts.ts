import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ApiError, api, del, detailCode, put } from '@/core/api';
import { pathId } from '@/core/paths';
import { useAuthStore } from '@/core/session';
import { dropStored, readStored, writeStored } from '@/core/stored';
import { randomUUID } from '@/platform/device';

export type FormDraft<V> = { id: string; payload: V; updated_at: string };
export type DraftStatus = 'idle' | 'saving' | 'saved' | 'failed' | 'too_many';

const path = (form: string, id?: string) => `/drafts/${pathId(form)}${id ? `/${pathId(id)}` : ''}`;
export const listDrafts = <V>(form: string) => api<FormDraft<V>[]>(path(form));
export const saveDraft = <V>(form: string, id: string, payload: V) => put<FormDraft<V>>(path(form, id), { payload });
export const deleteDraft = (form: string, id: string) => del(path(form, id));

const mine = (name: string, form: string) => `${name}|${useAuthStore.getState().claims?.sub}|${form}`;
/** Drafts whose content is booked: they are never offered again, though the server may still have them. */
const endedKey = (form: string) => mine('ended_drafts', form);
const readEnded = (form: string) => readStored<string[]>(endedKey(form)).then((ids) => ids ?? []);
const noteEnded = async (form: string, id: string) => writeStored(endedKey(form), [...(await readEnded(form)), id]);

/** What of a draft is booked, as long as the server may still have it there. */
const bookedKey = (form: string, id: string) => `${mine('booked_drafts', form)}|${id}`;

type Without<V, B> = (payload: V, booked: B) => V | null;
const leave = <V, B>(payload: V, booked: readonly B[], without: Without<V, B>) =>
  booked.reduce<V | null>((left, one) => left && without(left, one), payload);

/** The draft with what is still to be booked, on the server, too; null when that is nothing. */
async function leftOf<V, B>(form: string, draft: FormDraft<V>, without: Without<V, B>): Promise<FormDraft<V> | null> {
  const key = bookedKey(form, draft.id);
  const booked = (await readStored<B[]>(key).catch(() => null)) ?? [];
  if (booked.length === 0) return draft;
  const payload = leave(draft.payload, booked, without);
  if (payload === null) {
    await noteEnded(form, draft.id);
    deleteDraft(form, draft.id).catch(() => {});
    return null;
  }
  try {
    const kept = await saveDraft(form, draft.id, payload);
    await dropStored(key);
    return kept;
  } catch {
    return { ...draft, payload };
  }
}

async function othersOf<V, B>(form: string, without: Without<V, B>) {
  const [drafts, ended] = await Promise.all([listDrafts<V>(form), readEnded(form).catch((): string[] => [])]);
  const left = drafts.filter(({ id }) => ended.includes(id));
  for (const { id } of left) deleteDraft(form, id).catch(() => {});
  if (left.length < ended.length) {
    writeStored(
      endedKey(form),
      left.map(({ id }) => id),
    ).catch(() => {});
  }
  const open = drafts.filter((draft) => !left.includes(draft));
  return (await Promise.all(open.map((draft) => leftOf(form, draft, without)))).filter((draft) => draft !== null);
}

type Options<V, B> = {
  formKey: string;
  value: V;
  /** Whether the form holds anything worth keeping. */
  hasContent: boolean;
  /** What is left of a draft when some of it is booked; null for nothing. */
  without?: Without<V, B>;
  delayMs?: number;
};

/** `stored` is the newest text on its way to the server or there already; null when nobody knows what is there. */
type Current = { id: string; stored: string | null };
const begin = (): Current => ({ id: randomUUID(), stored: '' });

/** Keeps a long form on the server while it is filled in, and offers the user's other drafts of it. */
export function useFormDraft<V, B = never>(options: Options<V, B>) {
  const { formKey, value, hasContent, without = (payload) => payload, delayMs = 1500 } = options;
  const [others, setOthers] = useState<FormDraft<V>[]>([]);
  const [status, setStatus] = useState<DraftStatus>('idle');
  const [savedAt, setSavedAt] = useState<string | null>(null);
  const [first] = useState(begin);
  const current = useRef(first); // another object after each clear or restore: answers to older ones don't count
  const pending = useRef<(() => void) | null>(null);

  const look = useRef(async () => {});
  useLayoutEffect(() => {
    look.current = async () => {
      const drafts = await othersOf(formKey, without).catch(() => null);
      if (drafts) setOthers(drafts.filter(({ id }) => id !== current.current.id));
    };
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another form has other drafts
  useEffect(() => void look.current(), [formKey]);

  const target = hasContent ? JSON.stringify(value) : '';
  const store = async (draft: Current, text: string) => {
    pending.current = null;
    draft.stored = text;
    const counts = () => draft === current.current;
    if (counts()) setStatus('saving');
    try {
      if (text === '') await deleteDraft(formKey, draft.id);
      const kept = text === '' ? null : await saveDraft(formKey, draft.id, JSON.parse(text) as V);
      dropStored(bookedKey(formKey, draft.id)).catch(() => {}); // what is on the screen is without it
      if (counts()) {
        setSavedAt(kept?.updated_at ?? null);
        setStatus(kept ? 'saved' : 'idle');
      } else if (ended.current.has(draft.id)) await deleteDraft(formKey, draft.id); // its content was booked meanwhile
    } catch (e) {
      if (draft.stored === text) draft.stored = null;
      const many = e instanceof ApiError && detailCode(e.detail) === 'too_many_drafts';
      if (!counts()) return;
      setStatus(many ? 'too_many' : 'failed');
      pending.current ??= () => void store(draft, text); // once more when the form is left
    }
  };
  const ended = useRef(new Set<string>());
  const now = useRef(store);
  useLayoutEffect(() => {
    now.current = store;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another form key is another draft to store
  useEffect(() => {
    const draft = current.current;
    pending.current = null;
    if (target === draft.stored) return;
    const save = () => void now.current(draft, target);
    pending.current = save;
    const timer = setTimeout(save, delayMs);
    return () => clearTimeout(timer);
  }, [target, formKey, delayMs]);
  useEffect(() => () => pending.current?.(), []); // the last words before the form was left

  /** Makes a draft the form's own. What is on the screen is stored first: without that nothing changes, and this throws. */
  const restore = async (draft: FormDraft<V>): Promise<V> => {
    if (hasContent) {
      const kept = await saveDraft(formKey, current.current.id, value);
      setOthers((all) => [kept, ...all.filter(({ id }) => id !== kept.id)]);
    }
    current.current = { id: draft.id, stored: JSON.stringify(draft.payload) };
    pending.current = null;
    setOthers((all) => all.filter(({ id }) => id !== draft.id));
    setSavedAt(draft.updated_at);
    setStatus('saved');
    return draft.payload;
  };
  const discard = (draft: FormDraft<V>) => {
    setOthers((all) => all.filter(({ id }) => id !== draft.id));
    deleteDraft(formKey, draft.id).catch(() => {});
  };
  const end = (id: string) => {
    noteEnded(formKey, id).catch(() => {});
    deleteDraft(formKey, id).catch(() => {});
  };
  /** Takes out of another draft what is booked: offered with it, it would be booked again. */
  const amend = async (id: string, booked: B) => {
    const key = bookedKey(formKey, id);
    const before = (await readStored<B[]>(key).catch(() => null)) ?? [];
    await writeStored(key, [...before, booked]).catch(() => {});
    setOthers((all) =>
      all.flatMap((one) => {
        const payload = one.id === id ? without(one.payload, booked) : one.payload;
        return payload === null ? [] : [{ ...one, payload }];
      }),
    );
    await look.current();
  };
  /** The content is booked for good. */
  const clear = () => {
    const { id } = current.current;
    ended.current.add(id);
    current.current = begin();
    pending.current = null;
    setSavedAt(null);
    setStatus('idle');
    end(id);
  };
  return { others, status, savedAt, id: () => current.current.id, restore, discard, amend, clear };
}
