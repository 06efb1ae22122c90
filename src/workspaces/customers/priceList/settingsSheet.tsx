import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { isRefusal } from '@/core/api';
import { pickFile, uploadFile } from '@/core/files';
import { UnsureError } from '@/core/sendOnce';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field, ToggleRow } from '@/ui/form';
import { fromList } from '@/ui/listRecordForm';
import { MineAgain } from '@/ui/mineAgain';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import {
  deletePriceList,
  fetchPriceLists,
  type PriceImport,
  type PriceList,
  priceListImportPath,
  updatePriceList,
} from '../priceLists';

const CODES_SHOWN = 10;

type Props = {
  visible: boolean;
  list: PriceList;
  onClose: () => void;
  onChanged: () => void;
  onImported: () => void;
  /** No answer came to an import: the prices may be there. */
  onUnsure: () => void;
  onDeleted: () => void;
};
const formOf = ({ name, active }: PriceList) => ({ name, active });

/** The name and state of a price list, its prices from a workbook, and its end. */
export function ListSettingsSheet({ visible, list, onClose, onChanged, onImported, onUnsure, onDeleted }: Props) {
  const { t } = useTranslation();
  const record = useForm(visible ? () => fromList(fetchPriceLists(), list.id) : null, formOf, formOf(list), {
    terms: (there, action) => (action === 'save' ? formOf(there) : undefined),
  });
  const { busy, form, set } = record;
  const error = record.refusal ?? record.error;
  const [note, setNote] = useState<{ text: string; tone: 'green' | 'orange' } | null>(null);
  const [shown, setShown] = useState(visible);
  if (visible !== shown) {
    setShown(visible);
    if (visible) {
      record.reset();
      record.refuse(null);
      setNote(null);
    }
  }

  const save = () => {
    setNote(null);
    return record.act(
      'save',
      (now) => updatePriceList(now, form.name.trim(), form.active),
      () => {
        record.reset();
        setNote({ text: t('mobile.sales2.pl.saved'), tone: 'green' });
        onChanged();
      },
    );
  };
  const load = async () => {
    setNote(null);
    const file = await pickFile();
    if (!file) return;
    await record.act(
      'import',
      () =>
        uploadFile<PriceImport>(priceListImportPath(list.id), file).catch((e) => {
          if (isRefusal(e)) throw e;
          onUnsure();
          throw new UnsureError('maybe');
        }),
      ({ updated, unknown_codes: unknown }) => {
        const codes = unknown.slice(0, CODES_SHOWN).join(', ');
        const text = t('mobile.sales2.pl.imported', { n: updated });
        setNote(
          codes
            ? { text: `${text} ${t('mobile.sales2.pl.unknown_codes', { codes })}`, tone: 'orange' }
            : { text, tone: 'green' },
        );
        onImported();
      },
    );
  };
  const remove = async () => {
    setNote(null);
    const sure = await ask({
      title: list.name,
      message: t('mobile.sales2.pl.confirm_delete'),
      yes: t('common.delete'),
      danger: true,
    });
    if (!sure) return;
    await record.act(
      'delete',
      () => deletePriceList(list.id),
      ({ deleted }) => {
        if (deleted) return onDeleted();
        record.reset();
        setNote({ text: t('mobile.sales2.pl.deactivated'), tone: 'orange' });
        onChanged();
      },
    );
  };
  return (
    <BottomSheet visible={visible} title={t('mobile.sales2.pl.settings')} onClose={onClose}>
      {record.missing ? (
        <PageState inline error={record.error} onRetry={() => record.reload()} />
      ) : (
        <>
          <Sending value={busy === 'save'}>
            <Field
              label={t('mobile.sales2.pl.name')}
              value={form.name}
              onChangeText={(name) => set({ name })}
              maxLength={120}
            />
            <ToggleRow
              title={t('mobile.sales2.pl.active')}
              value={form.active}
              onChange={(active) => set({ active })}
            />
          </Sending>
          <Button
            look="soft"
            icon="microsoft-excel"
            label={t('mobile.sales2.pl.import')}
            busy={busy === 'import'}
            onPress={load}
          />
          <Text style={kit.muted}>{t('mobile.sales2.pl.import_hint')}</Text>
          <Button
            look="line"
            tone="red"
            icon="trash-can-outline"
            label={t('common.delete')}
            busy={busy === 'delete'}
            onPress={remove}
          />
          {error && <ErrorLine text={error} />}
          <MineAgain record={record} />
          {note && <Notice {...note} />}
          <SheetFoot>
            <Button
              size="l"
              label={t('common.save')}
              busy={busy === 'save'}
              disabled={!form.name.trim()}
              onPress={save}
            />
          </SheetFoot>
        </>
      )}
    </BottomSheet>
  );
}
