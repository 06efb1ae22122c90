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
type Outcome = { error?: string; rows?: ImportRowError[]; result?: ImportResult };

/** Picks a filled-in workbook, sends it, and keeps what became of its rows; `silent` is said without an answer. */
export function useImport(silent: string) {
  const { t } = useTranslation();
  const [file, setFile] = useState<PickedFile | null>(null);
  const [busy, setBusy] = useState(false);
  const begin = useWork();
  const [outcome, setOutcome] = useState<Outcome>({});
  const unsure = useRef<string | null>(null); // its rows may be there although no answer came

  const choose = async () => {
    const picked = await pickFile();
    if (!picked) return;
    setFile(picked);
    setOutcome({});
  };
  const upload = async (path: string) => {
    if (!file) return false;
    const sent = `${path} ${file.name} ${file.size}`;
    if (unsure.current === sent) {
      const question = { title: t('import.title'), message: t('mobile.common.booked.maybe'), yes: t('import.upload') };
      if (!(await ask(question))) return false;
    }
    const end = begin();
    setBusy(true);
    setOutcome({});
    let done = false;
    try {
      setOutcome({ result: await uploadFile<ImportResult>(path, file) });
      done = true;
      unsure.current = null;
    } catch (e) {
      unsure.current = isRefusal(e) ? null : sent;
      const { errors, message } = detailOf(e);
      setOutcome(
        e instanceof ApiError
          ? {
              error: typeof message === 'string' && message ? message : e.message,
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
  return { ...outcome, file, busy, choose, upload, clear, setOutcome };
}
