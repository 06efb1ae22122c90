import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ApiError, api, del, detailCode, put } from '@/core/api';
import { pathId } from '@/core/paths';
import { useAuthStore } from '@/core/session';
import { readStored, writeStored } from '@/core/stored';
import { randomUUID } from '@/platform/device';

export type FormDraft<V> = { id: string; payload: V; updated_at: string };
export type DraftStatus = 'idle' | 'saving' | 'saved' | 'failed' | 'too_many';

const path = (form: string, id?: string) => `/drafts/${pathId(form)}${id ? `/${pathId(id)}` : ''}`;
export const listDrafts = <V>(form: string) => api<FormDraft<V>[]>(path(form));
export const saveDraft = <V>(form: string, id: string, payload: V) => put<FormDraft<V>>(path(form, id), { payload });
export const deleteDraft = (form: string, id: string) => del(path(form, id));

/** Drafts whose content is booked: they are never offered again, though the server may still have them. */
const endedKey = (form: string) => `ended_drafts|${useAuthStore.getState().claims?.sub}|${form}`;
const readEnded = (form: string) => readStored<string[]>(endedKey(form)).then((ids) => ids ?? []);
const noteEnded = async (form: string, id: string) => writeStored(endedKey(form), [...(await readEnded(form)), id]);

async function othersOf<V>(form: string) {
  const [drafts, ended] = await Promise.all([listDrafts<V>(form), readEnded(form).catch((): string[] => [])]);
  const left = drafts.filter(({ id }) => ended.includes(id));
  for (const { id } of left) deleteDraft(form, id).catch(() => {});
  if (left.length < ended.length) {
    writeStored(
      endedKey(form),
      left.map(({ id }) => id),
    ).catch(() => {});
  }
  return drafts.filter((draft) => !left.includes(draft));
}

type Options<V> = {
  formKey: string;
  value: V;
  /** Whether the form holds anything worth keeping. */
  hasContent: boolean;
  delayMs?: number;
};

/** `stored` is the newest text on its way to the server or there already; null when nobody knows what is there. */
type Current = { id: string; stored: string | null };
const begin = (): Current => ({ id: randomUUID(), stored: '' });

/** Keeps a long form on the server while it is filled in, and offers the user's other drafts of it. */
export function useFormDraft<V>({ formKey, value, hasContent, delayMs = 1500 }: Options<V>) {
  const [others, setOthers] = useState<FormDraft<V>[]>([]);
  const [status, setStatus] = useState<DraftStatus>('idle');
  const [savedAt, setSavedAt] = useState<string | null>(null);
  const [first] = useState(begin);
  const current = useRef(first); // another object after each clear or restore: answers to older ones don't count
  const pending = useRef<(() => void) | null>(null);

  useEffect(() => {
    let over = false;
    othersOf<V>(formKey).then(
      (drafts) => !over && setOthers(drafts.filter(({ id }) => id !== current.current.id)),
      () => {},
    );
    return () => {
      over = true;
    };
  }, [formKey]);

  const target = hasContent ? JSON.stringify(value) : '';
  const store = async (draft: Current, text: string) => {
    pending.current = null;
    draft.stored = text;
    const counts = () => draft === current.current;
    if (counts()) setStatus('saving');
    try {
      if (text === '') await deleteDraft(formKey, draft.id);
      const kept = text === '' ? null : await saveDraft(formKey, draft.id, JSON.parse(text) as V);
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
  /** Takes out of another draft what is booked; null when nothing else is left. Offered with it, it would be booked again. */
  const amend = async (id: string, left: (payload: V) => V | null) => {
    const reduce = async () => {
      const draft = (await listDrafts<V>(formKey)).find((one) => one.id === id);
      const payload = draft ? left(draft.payload) : null;
      return payload && saveDraft(formKey, id, payload);
    };
    const kept = await reduce().catch(() => null);
    setOthers((all) => [...(kept ? [kept] : []), ...all.filter((one) => one.id !== id)]);
    if (!kept) end(id);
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
