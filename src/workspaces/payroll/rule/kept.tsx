import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { FooterButton } from '@/ui/formScreen';
import { MineAgain } from '@/ui/mineAgain';
import { Notice } from '@/ui/notice';
import type { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { PageBelow } from '@/workspaces/hr/kit';

type Kept<T, F extends object> = ReturnType<typeof useForm<T, F>>;

/**
 * A form that is kept by the screen while another tab shows. That it is saved shows until something is typed or the tab is
 * left.
 */
export function useSaved<T, F extends object>(record: Kept<T, F>) {
  const [saved, setSaved] = useState(false);
  const set = (change: Partial<F>) => {
    setSaved(false);
    record.set(change);
  };
  /** `renewed`: the record as the server has stored it; what was typed is in it. */
  const save = (work: (now: T) => Promise<T>) => {
    setSaved(false);
    return record.act('save', work, (renewed) => {
      record.reset();
      record.setData(renewed);
      setSaved(true);
    });
  };
  return { saved, set, save };
}

type Props<T, F extends object> = {
  head: ReactNode;
  record: Kept<T, F>;
  /** Without this right it can only be read. */
  edits: boolean;
  ready?: boolean;
  saved: boolean;
  onSave: () => unknown;
  children: ReactNode;
};

export function KeptForm<T, F extends object>({
  head,
  record,
  edits,
  ready = true,
  saved,
  onSave,
  children,
}: Props<T, F>) {
  const { t } = useTranslation();
  const foot = (
    <>
      {saved && (
        <View style={{ paddingHorizontal: 14, paddingBottom: 8 }}>
          <Notice tone="green" icon="check" text={t('common.saved')} />
        </View>
      )}
      <MineAgain inset record={record} />
      <FooterButton
        label={t('common.save')}
        busy={record.busy !== null}
        disabled={!ready}
        onPress={async () => onSave()}
      />
    </>
  );
  return (
    <PageBelow
      head={head}
      record={{ ...record, error: record.refusal ?? record.error }}
      foot={edits && record.data !== null ? foot : undefined}
    >
      {() => <Sending value={!edits || record.sending}>{children}</Sending>}
    </PageBelow>
  );
}
