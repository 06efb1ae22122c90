import { type ComponentProps, useState } from 'react';
import { AnyRecordForm } from '@/ui/listRecordForm';
import type { sharedAnswer } from '@/ui/sharedAnswer';
import { crmErr } from './errors';
import { seenFirst } from './setup';

type Row = { id: string };
type Props<M, R extends Row, F extends object> = Omit<
  ComponentProps<typeof AnyRecordForm<R, F>>,
  'list' | 'errorText' | 'remove' | 'opensAnyway'
> & {
  /** The answer that holds the list: `crmMeta` or `dealsMeta`. */
  from: ReturnType<typeof sharedAnswer<M>>;
  rowsOf: (answer: M) => readonly R[];
};

/** The form of a price plan, a status, a source… Such rows are never deleted: they go out of use. */
export function RowForm<M, R extends Row, F extends object>({ from, rowsOf, ...form }: Props<M, R, F>) {
  const [read] = useState(() => seenFirst(from));
  return <AnyRecordForm<R, F> {...form} list={async () => rowsOf(await read())} errorText={crmErr} />;
}
