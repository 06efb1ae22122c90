import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field } from '@/ui/form';
import { ListField } from '@/ui/listField';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { dotted, isBadMoney, numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { ActDate, ActForm, actScreen, PreviewPanel, useAct, usePreview } from '@/workspaces/assets/act/act';
import { fetchFaCompanies, icTransferFaAsset, previewFaIc } from '@/workspaces/assets/acts';
import type { FixedAsset } from '@/workspaces/assets/assets';
import { faErr } from '@/workspaces/assets/errors';
import { FaField, GainLine } from '@/workspaces/assets/kit';
import { amt } from '@/workspaces/assets/texts';

const START = { date: '', company: '', value: '', settlement: '', note: '' };
const worthOf = (asset: FixedAsset) => numberOf(asset.nbv).toFixed(2);
const toForm = (asset: FixedAsset) => ({ value: worthOf(asset) });

/** Hands an asset over to another company of the same owner. */
function IcTransfer({ id }: { id: string }) {
  const { t } = useTranslation();
  const act = useAct(id, START, { toForm });
  const { form, set, data: asset, day } = act;
  const companies = useFresh(fetchFaCompanies, { errorText: faErr });
  const value = dotted(form.value);
  const preview = usePreview(asset && !isBadMoney(form.value) ? () => previewFaIc(id, day, value) : null, [
    day,
    value,
    asset?.nbv,
  ]);

  const save = () => {
    const body = {
      target_tenant_id: form.company,
      transfer_date: act.dayNow(),
      value,
      settlement_account_id: form.settlement || null,
      note: form.note.trim() || null,
    };
    return act.send(() => icTransferFaAsset(id, body));
  };
  return (
    <ActForm
      act={act}
      icon="domain"
      hint={t('mobile.fa3.ic.hint')}
      label={t('mobile.fa3.ic.confirm')}
      onSave={save}
      ready={!!form.company && preview.data !== null}
      above={companies.data?.length === 0 && <Notice tone="orange" text={t('mobile.fa3.ic.none')} />}
      below={
        <PreviewPanel
          title={t('mobile.fa3.posting')}
          preview={preview}
          foot={<Text style={kit.muted}>{t('mobile.fa3.ic.receiver')}</Text>}
        >
          {(found) => (
            <>
              <Pair label={t('mobile.fa3.cost')} value={amt(found.cost)} />
              <Pair label={t('mobile.fa3.accumulated')} value={amt(found.accumulated)} />
              <Pair bold="both" label={t('mobile.fa3.nbv')} value={amt(found.nbv)} />
              <Pair label={t('mobile.fa3.ic.value')} value={amt(found.value)} />
              <GainLine value={found.gain_loss} />
            </>
          )}
        </PreviewPanel>
      }
    >
      <ListField
        captioned
        required
        list={companies}
        title={t('mobile.fa3.ic.company')}
        options={[{ id: null, label: '—' }, ...(companies.data ?? []).map(({ id, name }) => ({ id, label: name }))]}
        selectedId={form.company || null}
        onSelect={(company) => set({ company: company ?? '' })}
      />
      <ActDate act={act} />
      <AgreedValue value={form.value} worth={asset ? worthOf(asset) : ''} onChange={(typed) => set({ value: typed })} />
      <FaField
        from="accounts"
        title={t('mobile.fa3.ic.settlement')}
        none={t('mobile.fa3.ic.settle_default')}
        only={({ type }) => type === 'asset' || type === 'liability'}
        value={form.settlement}
        onChange={(settlement) => set({ settlement })}
      />
      <Field multiline label={t('mobile.fa3.note')} value={form.note} onChangeText={(note) => set({ note })} />
    </ActForm>
  );
}

type AgreedValueProps = { value: string; worth: string; onChange: (value: string) => void };

/** Never empty: the asset's value comes back, selected, so that the next key replaces it. */
function AgreedValue({ value, worth, onChange }: AgreedValueProps) {
  const { t } = useTranslation();
  const [selection, select] = useState<{ start: number; end: number }>();
  useEffect(() => {
    // Selected once; the cursor is free again. But "delete" may be held down, and has brought the value back once more.
    if (selection) select((now) => (now === selection ? undefined : now));
  }, [selection]);
  return (
    <MoneyField
      label={t('mobile.fa3.ic.value')}
      value={value}
      selection={selection}
      onChange={(typed) => {
        onChange(typed || worth);
        select(typed ? undefined : { start: 0, end: worth.length });
      }}
    />
  );
}

export default actScreen(IcTransfer);
