import { useTranslation } from 'react-i18next';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { dec, numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { fetchSalesChannel, type SalesChannel, saveSalesChannel } from './channels';
import { useApiErrorText } from './errors';

/** The typed commission in percent, nothing as 0; null for what can't be one. */
export function readCommission(text: string): number | null {
  const pct = numberOf(text, 0, Number.NaN);
  return pct >= 0 && pct <= 100 ? pct : null;
}

const toForm = ({ name, commission_pct, active }: SalesChannel) => ({ name, pct: dec(commission_pct) || '0', active });
const EMPTY = { name: '', pct: '0', active: true };

/** A new sales channel, or the one with this id. */
export function ChannelForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/sales/channels');
  const errorText = useApiErrorText();
  const channel = useFresh(id ? async () => ({ found: await fetchSalesChannel(id) }) : null, {
    focus: false,
    errorText,
  });
  const { form, set } = useFill(channel.data?.found ?? null, toForm, EMPTY);
  const { busy, error, run } = useAction(errorText);
  if (id && !channel.data) return <PageState error={channel.error} onRetry={async () => channel.reload()} />;
  if (id && !channel.data?.found) return <PageState error={t('mobile.sales2.channels.not_found')} />;

  const locked = busy !== null;
  const name = form.name.trim();
  const pct = readCommission(form.pct);
  const save = async () => {
    if (pct === null) return;
    await run('save', async () => {
      await saveSalesChannel(id, { name, commission_pct: String(pct), active: form.active });
      close();
    });
  };
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      saving={locked}
      disabled={!name || pct === null}
      error={error}
    >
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
          editable={!locked}
        />
        <DecimalField
          label={t('sales_channels.commission_pct')}
          fault={pct === null ? t('mobile.sales2.channels.pct_bad') : undefined}
          value={form.pct}
          onChange={(text) => set({ pct: text })}
          minus
          editable={!locked}
        />
        <ToggleRow
          title={t('common.status_active')}
          subtitle={t('mobile.sales2.channels.active_sub')}
          value={form.active}
          onChange={(active) => set({ active })}
          disabled={locked}
        />
      </FormSection>
    </FormScreen>
  );
}
