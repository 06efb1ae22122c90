import { type ReactNode, useRef } from 'react';
import { ToldError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { ask } from './dialog';
import { FormScreen } from './formScreen';
import { useClose } from './useClose';
import type { NamesRows, RowFields } from './useFill';
import { useAnyForm } from './useRecord';

type Listed = { id: string };

/** One record of a short list, which the server gives only as a whole. `none` is what is said when it isn't there. */
export async function fromList<R extends Listed>(list: Promise<readonly R[]>, id: string, none = ''): Promise<R> {
  const found = (await list).find((one) => one.id === id);
  if (!found) throw new ToldError(none || i18n.t('mobile.common.gone'));
  return found;
}

type Props<R extends Listed, F extends object> = {
  /** The screen of the list. */
  home: Parameters<typeof useClose>[0];
  list: () => Promise<readonly R[]>;
  /** The record to change; without it a new one is made. */
  id?: string;
  toForm: (record: R) => F;
  start: F;
  /** Whether the form also opens, as it starts, for a record that is not in the list. */
  opensAnyway?: boolean;
  /** What is missing. */
  check: (form: F) => string | null;
  save: (form: F) => Promise<unknown>;
  saveLabel: string;
  errorText?: (e: unknown, action?: string) => string;
  rows?: Partial<RowFields<F>>;
  remove?: {
    title: (form: F) => string;
    message: string;
    yes: string;
    no?: string;
    run: (id: string) => Promise<unknown>;
  };
  children: (form: F, set: (change: Partial<F>) => void) => ReactNode;
};

/** `RecordForm` for a part that many forms share. */
export function AnyRecordForm<R extends Listed, F extends object>({ id, remove, children, ...p }: Props<R, F>) {
  const close = useClose(p.home);
  const last = useRef<R>(undefined);
  const load = async (id: string) => {
    if (!p.opensAnyway) return { found: await fromList(p.list(), id) };
    last.current = (await p.list()).find((one) => one.id === id) ?? last.current; // a renamed one may have no other id
    return { found: last.current };
  };
  const record = useAnyForm(
    id === undefined ? null : () => load(id),
    ({ found }) => (found ? p.toForm(found) : p.start),
    p.start,
    { errorText: p.errorText, rows: p.rows },
  );
  const { form, set } = record;
  const save = () => {
    const missing = p.check(form);
    return missing ? record.refuse(missing) : record.act('save', () => p.save(form), close);
  };
  const drop = async (id: string, { title, message, yes, no, run }: NonNullable<typeof remove>) => {
    if (await ask({ title: title(form), message, yes, no, danger: true }))
      await record.act('delete', () => run(id), close);
  };
  return (
    <FormScreen
      saveLabel={p.saveLabel}
      onSave={save}
      record={record}
      onDelete={id !== undefined && remove ? () => drop(id, remove) : undefined}
      deleteLabel={remove?.yes}
    >
      {children(form, set)}
    </FormScreen>
  );
}

/** The form of a record of a short list. Its fields with rows must be named in `rows`. */
export const RecordForm = AnyRecordForm as <R extends Listed, F extends object>(
  form: Props<R, F> & NamesRows<F>,
) => ReactNode;
