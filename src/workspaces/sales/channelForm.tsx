import { useTranslation } from 'react-i18next';
import { ToldError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { dec, numberOf } from '@/ui/numbers';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { fetchSalesChannel, type SalesChannel, saveSalesChannel } from './channels';
import { useApiErrorText } from './errors';

/** The typed commission in percent, nothing as 0; null for what can't be one. */
export function readCommission(text: string): number | null {
  const pct = numberOf(text, 0, Number.NaN);
  return pct >= 0 && pct <= 100 ? pct : null;
}

const toForm = ({ name, commission_pct, active }: SalesChannel) => ({ name, pct: dec(commission_pct) || '0', active });
const EMPTY = { name: '', pct: '0', active: true };

const load = async (id: string) => {
  const found = await fetchSalesChannel(id);
  if (!found) throw new ToldError(i18n.t('mobile.sales2.channels.not_found'));
  return found;
};

/** A new sales channel, or the one with this id. */
export function ChannelForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/sales/channels');
  const channel = useForm(id ? () => load(id) : null, toForm, EMPTY, { errorText: useApiErrorText() });
  const { form, set, act } = channel;

  const name = form.name.trim();
  const pct = readCommission(form.pct);
  const save = () =>
    act('save', () => saveSalesChannel(id, { name, commission_pct: String(pct), active: form.active }), close);
  return (
    <FormScreen saveLabel={t('common.save')} onSave={save} record={channel} disabled={!name || pct === null}>
      <FormSection
        icon="storefront-outline"
        title={t('mobile.sales2.channels.section')}
        subtitle={t('sales_channels.commission_hint')}
      >
        <Field
          label={t('sales_channels.col_name')}
          required
          maxLength={120}
          placeholder={t('mobile.sales2.channels.name_ph')}
          value={form.name}
          onChangeText={(text) => set({ name: text })}
        />
        <DecimalField
          label={t('sales_channels.commission_pct')}
          fault={pct === null ? t('mobile.sales2.channels.pct_bad') : undefined}
          value={form.pct}
          onChange={(text) => set({ pct: text })}
          minus
        />
        <ToggleRow
          title={t('common.status_active')}
          subtitle={t('mobile.sales2.channels.active_sub')}
          value={form.active}
          onChange={(active) => set({ active })}
        />
      </FormSection>
    </FormScreen>
  );
}
