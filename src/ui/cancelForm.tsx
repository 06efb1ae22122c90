import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ask } from './dialog';
import { FormScreen } from './formScreen';
import { Notice } from './notice';
import { ReasonSection } from './reasonSection';
import { useRecord } from './useRecord';

type Props = {
  /** What `useRecord` tells of the document, whose terms are what is taken back. */
  record?: Parameters<typeof FormScreen>[0]['record'] & Pick<ReturnType<typeof useRecord>, 'act'>;
  /** What the button says, and the question when there is one. */
  label: string;
  /** What it will do. */
  hint: string;
  /** Stands in place of the reason: why it can't be done. */
  blocked?: ReactNode;
  /** Asks once more under this title. */
  confirm?: string;
  /** False for a correction, which goes on. */
  danger?: boolean;
  /** Where no record is given. */
  errorText?: (e: unknown) => string;
  /** Does it, then leaves the screen. */
  onSubmit: (reason: string) => Promise<unknown>;
  /** The document's facts. */
  children: ReactNode;
};

/** Takes back something that was booked, and says why. */
export function CancelForm({ label, hint, blocked, confirm, danger = true, errorText, ...p }: Props) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const own = useRecord(null, { errorText });
  const record = p.record ?? own;
  const reason = text.trim();
  const submit = async () => {
    const sure =
      !confirm || (await ask({ title: confirm, message: hint, yes: label, no: t('mobile.fin2.back'), danger }));
    if (sure) await record.act('cancel', () => p.onSubmit(reason));
  };
  return (
    <FormScreen
      saveLabel={label}
      onSave={submit}
      record={record}
      disabled={Boolean(blocked) || !reason}
      danger={danger}
    >
      {p.children}
      {blocked || (
        <>
          <Notice tone={danger ? 'grey' : 'orange'} text={hint} />
          <ReasonSection value={text} onChange={setText} />
        </>
      )}
    </FormScreen>
  );
}
