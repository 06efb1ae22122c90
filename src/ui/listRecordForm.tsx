import type { ReactNode } from 'react';
import { ask } from './dialog';
import { errorText } from './errors';
import { FormScreen } from './formScreen';
import { PageState } from './pageState';
import { useAction } from './useAction';
import { useClose } from './useClose';
import { useFill } from './useFill';
import { useFresh } from './useFresh';
import { useStay } from './useStay';

type Props<R, F extends object> = {
  /** The list that it belongs to. */
  home: Parameters<typeof useClose>[0];
  /** Reads the record to change; null for a new one. */
  load: (() => Promise<R | undefined>) | null;
  toForm: (record: R) => F;
  start: F;
  /** What is missing. */
  check: (form: F) => string | null;
  save: (form: F) => Promise<unknown>;
  saveLabel: string;
  remove?: { title: (form: F) => string; message: string; yes: string; no: string; run: () => Promise<unknown> };
  children: (form: F, set: (change: Partial<F>) => void, off: boolean) => ReactNode;
};

const actionError = (e: unknown, name: string) =>
  errorText(e, { none: name === 'delete' ? 'mobile.mgmt.delete_failed' : 'mobile.mgmt.save_failed' });

/** The form of a record of a short list, which the server gives only as a whole. */
export function RecordForm<R, F extends object>({ load, remove, children, ...p }: Props<R, F>) {
  const close = useClose(p.home);
  const loaded = useFresh(load && (async () => ({ record: (await load()) ?? null })), { focus: false });
  const { form, set } = useFill(loaded.data?.record ?? null, p.toForm, p.start);
  const { busy, error, setError, run } = useAction(actionError);
  useStay(busy !== null);
  if (load && !loaded.data) return <PageState error={loaded.error} onRetry={loaded.reload} />;

  const off = busy !== null;
  const save = () => {
    const missing = p.check(form);
    if (missing) return setError(missing);
    return run('save', async () => {
      await p.save(form);
      close();
    });
  };
  const drop = async ({ title, message, yes, no, run: send }: NonNullable<typeof remove>) => {
    if (!(await ask({ title: title(form), message, yes, no, danger: true }))) return;
    await run('delete', async () => {
      await send();
      close();
    });
  };
  return (
    <FormScreen
      saveLabel={p.saveLabel}
      onSave={save}
      saving={busy === 'save'}
      disabled={off}
      error={error}
      onDelete={remove && !off ? () => drop(remove) : undefined}
      deleteLabel={remove?.yes}
    >
      {children(form, set, off)}
    </FormScreen>
  );
}
