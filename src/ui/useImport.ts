import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ApiError, isRefusal } from '@/core/api';
import { type PickedFile, pickFile, uploadFile } from '@/core/files';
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
 * Picks a filled-in workbook, sends it, and keeps what became of its rows; `silent` is said without an answer. `errorText`:
 * for refusals that have texts of their own.
 */
export function useImport<R = ImportResult>(silent: string, errorText?: (e: unknown) => string) {
  const { t } = useTranslation();
  const [chosen, setFile] = useState<PickedFile | null>(null);
  const [busy, setBusy] = useState(false);
  const begin = useWork();
  const [outcome, setOutcome] = useState<Outcome<R>>({});
  const unsure = useRef<string | null>(null); // its rows may be there although no answer came

  const choose = async () => {
    const picked = await pickFile();
    if (!picked) return null;
    setFile(picked);
    setOutcome({});
    return picked;
  };
  const upload = async (path: string, file = chosen) => {
    if (!file) return false;
    const sent = `${path} ${file.name} ${file.size}`;
    if (unsure.current === sent) {
      const question = { title: t('import.title'), message: t('mobile.common.booked.maybe'), yes: t('import.upload') };
      if (!(await ask(question))) return false;
    }
    const end = begin();
    setBusy(true);
    setOutcome({});
    let done: { answer: R } | false = false;
    try {
      done = { answer: await uploadFile<R>(path, file) };
      setOutcome({ result: done.answer });
      unsure.current = null;
    } catch (e) {
      unsure.current = isRefusal(e) ? null : sent;
      const { errors, message } = detailOf(e);
      setOutcome(
        e instanceof ApiError
          ? {
              error: errorText?.(e) ?? (typeof message === 'string' && message ? message : e.message),
              rows: Array.isArray(errors) && errors.length > 0 ? errors : undefined,
            }
          : { error: silent },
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
