import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { MineAgain } from '@/ui/mineAgain';
import { PageState } from '@/ui/pageState';
import type { Press } from '@/ui/tap';
import type { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';

type Props = {
  title: string;
  /** What `useForm` gives. */
  record: Pick<
    ReturnType<typeof useForm>,
    'busy' | 'sending' | 'refusal' | 'missing' | 'error' | 'reload' | 'showMine'
  >;
  disabled: boolean;
  onSave: Press;
  onClose: () => void;
  children: ReactNode;
};

/** The form of a list's row, in a sheet above the list. It is there as long as it is open. */
export function FormSheet({ title, record, disabled, onSave, onClose, children }: Props) {
  const { t } = useTranslation();
  const { busy, sending, refusal, missing, error, reload } = record;
  return (
    <BottomSheet visible title={title} onClose={onClose}>
      {missing ? (
        <PageState inline error={error} onRetry={async () => reload()} />
      ) : (
        <>
          <Sending value={sending}>{children}</Sending>
          <MineAgain record={record} />
          <SheetFoot>
            {refusal && <ErrorLine text={refusal} />}
            <Button
              size="l"
              icon="check"
              label={t('common.save')}
              busy={busy !== null}
              disabled={disabled}
              onPress={onSave}
            />
          </SheetFoot>
        </>
      )}
    </BottomSheet>
  );
}
