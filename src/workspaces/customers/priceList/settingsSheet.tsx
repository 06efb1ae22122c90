import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { pickFile, uploadFile } from '@/core/files';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { anyError } from '@/ui/errors';
import { Field, ToggleRow } from '@/ui/form';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { deletePriceList, type PriceImport, type PriceList, priceListImportPath, updatePriceList } from '../priceLists';

const CODES_SHOWN = 10;

type Props = {
  visible: boolean;
  list: PriceList;
  onClose: () => void;
  onChanged: () => void;
  onImported: () => void;
  onDeleted: () => void;
};

/** The name and state of a price list, its prices from a workbook, and its end. */
export function ListSettingsSheet({ visible, list, onClose, onChanged, onImported, onDeleted }: Props) {
  const { t } = useTranslation();
  const { busy, error, setError, run } = useAction();
  const [name, setName] = useState(list.name);
  const [active, setActive] = useState(list.active);
  const [note, setNote] = useState<{ text: string; tone: 'green' | 'orange' } | null>(null);
  const [shown, setShown] = useState(visible);
  if (visible !== shown) {
    setShown(visible);
    if (visible) {
      setName(list.name);
      setActive(list.active);
      setNote(null);
      setError(null);
    }
  }
  const act = (what: string, work: () => Promise<unknown>) => {
    setNote(null);
    return run(what, work);
  };

  const save = () =>
    act('save', async () => {
      await updatePriceList(list, name.trim(), active);
      onChanged();
      setNote({ text: t('mobile.sales2.pl.saved'), tone: 'green' });
    });
  const load = () =>
    act('import', async () => {
      const file = await pickFile();
      if (!file) return;
      const { updated, unknown_codes: unknown } = await uploadFile<PriceImport>(priceListImportPath(list.id), file);
      const codes = unknown.slice(0, CODES_SHOWN).join(', ');
      const text = t('mobile.sales2.pl.imported', { n: updated });
      setNote(
        codes
          ? { text: `${text} ${t('mobile.sales2.pl.unknown_codes', { codes })}`, tone: 'orange' }
          : { text, tone: 'green' },
      );
      onImported();
    });
  const remove = async () => {
    const sure = await ask({
      title: list.name,
      message: t('mobile.sales2.pl.confirm_delete'),
      yes: t('common.delete'),
      danger: true,
    });
    if (!sure) return;
    await act('delete', async () => {
      const answer = await deletePriceList(list.id).catch((e) => setError(anyError(e, 'delete')));
      if (!answer) return;
      if (answer.deleted) return onDeleted();
      setActive(false);
      onChanged();
      setNote({ text: t('mobile.sales2.pl.deactivated'), tone: 'orange' });
    });
  };
  return (
    <BottomSheet
      visible={visible}
      title={t('mobile.sales2.pl.settings')}
      onClose={onClose}
      foot={
        <Button
          size="l"
          label={t('common.save')}
          busy={busy === 'save'}
          disabled={busy !== null || !name.trim()}
          onPress={save}
        />
      }
    >
      <Field label={t('mobile.sales2.pl.name')} value={name} onChangeText={setName} maxLength={120} />
      <ToggleRow title={t('mobile.sales2.pl.active')} value={active} onChange={setActive} />
      <Button
        look="soft"
        icon="microsoft-excel"
        label={t('mobile.sales2.pl.import')}
        busy={busy === 'import'}
        disabled={busy !== null}
        onPress={load}
      />
      <Text style={kit.muted}>{t('mobile.sales2.pl.import_hint')}</Text>
      <Button
        look="line"
        tone="red"
        icon="trash-can-outline"
        label={t('common.delete')}
        busy={busy === 'delete'}
        disabled={busy !== null}
        onPress={remove}
      />
      {error && <ErrorLine text={error} />}
      {note && <Notice {...note} />}
    </BottomSheet>
  );
}
