import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ApiError, isRefusal } from '@/core/api';
import { type PickedFile, pickFile, uploadFile } from '@/core/files';
import { dropStored, readStored, writeStored } from '@/core/stored';
import { ask } from './dialog';
import { detailOf } from './errors';
import { useWork } from './working';

export type ImportResult = {
  total_rows: number;
  inserted?: number;
  updated: number;
  skipped?: number;
  skipped_barcodes?: string[];
};
export type ImportRowError = { row: number; field?: string | null; message: string };
type Outcome<R> = { error?: string; rows?: ImportRowError[]; result?: R };

/**
 * Picks a filled-in workbook, sends it, and keeps what became of its rows. Until its answer comes the phone remembers the
 * workbook: its rows may be there, and sending them again could make each twice. `errorText`: for refusals that have texts
 * of their own.
 */
export function useImport<R = ImportResult>(errorText?: (e: unknown) => string) {
  const { t } = useTranslation();
  const [chosen, setFile] = useState<PickedFile | null>(null);
  const [busy, setBusy] = useState(false);
  const begin = useWork();
  const [outcome, setOutcome] = useState<Outcome<R>>({});

  const choose = async () => {
    const picked = await pickFile();
    if (!picked) return null;
    setFile(picked);
    setOutcome({});
    return picked;
  };
  const upload = async (path: string, file = chosen) => {
    if (!file) return false;
    const sent = `import|${path}|${file.name}|${file.size}`;
    if (await readStored(sent).catch(() => null)) {
      const question = { title: t('import.title'), message: t('mobile.common.booked.maybe'), yes: t('import.upload') };
      if (!(await ask(question))) return false;
    }
    const end = begin();
    setBusy(true);
    setOutcome({});
    await writeStored(sent, true).catch(() => {});
    const answered = () => dropStored(sent).catch(() => {});
    let done: { answer: R } | false = false;
    try {
      done = { answer: await uploadFile<R>(path, file) };
      setOutcome({ result: done.answer });
      await answered();
    } catch (e) {
      if (isRefusal(e)) await answered();
      const { errors, message } = detailOf(e);
      setOutcome(
        e instanceof ApiError
          ? {
              error: errorText?.(e) ?? (typeof message === 'string' && message ? message : e.message),
              rows: Array.isArray(errors) && errors.length > 0 ? errors : undefined,
            }
          : { error: t('mobile.common.booked.maybe') },
      );
    }
    end();
    setBusy(false);
    return done;
  };
  const clear = () => {
    setFile(null);
    setOutcome({});
  };
  return { ...outcome, file: chosen, busy, choose, upload, clear, setOutcome };
}
