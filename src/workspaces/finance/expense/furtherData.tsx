import { useTranslation } from 'react-i18next';
import { fetchCampaignOptions } from '@/core/company/campaigns';
import { fetchExpenseAccounts } from '@/core/company/ledgerAccounts';
import { useFeaturesStore } from '@/core/features';
import { Field, FormSection } from '@/ui/form';
import { ListField, orNone } from '@/ui/listField';
import { withOwn } from '@/ui/picker';
import { useFresh } from '@/ui/useFresh';
import type { useLines } from '@/ui/useLines';
import { fetchSupplierContracts } from '../contracts';
import { accountOptions, campaignOptions } from '../options';
import { CostSplit } from './costSplit';
import type { FormProps, Share } from './form';

const ONCE = { focus: false };
const fetchAccounts = orNone(fetchExpenseAccounts);
/** Only a company that works with campaigns can charge a cost to one. */
export const useHasCampaigns = () => useFeaturesStore(({ tenantModules }) => tenantModules?.includes('crm') ?? false);

/** What few expenses need: contract, account, e-invoice, campaign, cost centres. */
export function FurtherData({ form, set, draft, split }: FormProps & { split: ReturnType<typeof useLines<Share>> }) {
  const { t } = useTranslation();
  const supplier = form.supplier?.id;
  const contracts = useFresh(supplier ? () => fetchSupplierContracts(supplier) : null, { ...ONCE, question: supplier });
  const accounts = useFresh(fetchAccounts, ONCE);
  const hasCampaigns = useHasCampaigns();
  const campaigns = useFresh(hasCampaigns ? () => fetchCampaignOptions() : null, ONCE);
  const campaignChoice = withOwn(campaignOptions(campaigns.data), draft?.campaign_id, draft?.campaign_name);
  const own = supplier && supplier === draft?.supplier_id ? draft : null;
  return (
    <FormSection>
      <ListField
        list={contracts}
        title={t('mobile.fin2.contract')}
        captioned
        options={withOwn(
          [{ id: null, label: '—' }, ...(contracts.data ?? []).map(({ id, number }) => ({ id, label: number }))],
          own?.contract_id,
          own?.contract_number,
        )}
        selectedId={supplier ? form.contract : undefined}
        onSelect={(contract) => set({ contract })}
        placeholder={t('mobile.fin2.xe.contract_needs_supplier')}
        disabled={!supplier}
      />
      <ListField
        list={accounts}
        title={t('mobile.fin2.xe.account')}
        captioned
        options={withOwn(
          [{ id: null, label: t('mobile.fin2.xe.from_category') }, ...accountOptions(accounts.data)],
          draft?.account_id,
          accounts.data ? null : '…',
        )}
        selectedId={form.account}
        onSelect={(account) => set({ account })}
      />
      <Field
        label={t('mobile.fin2.exp.eqaime')}
        value={form.eqaime}
        onChangeText={(eqaime) => set({ eqaime })}
        maxLength={60}
        autoCapitalize="characters"
        autoCorrect={false}
      />
      {hasCampaigns && (
        <>
          <ListField
            list={campaigns}
            title={t('mobile.fin2.exp.campaign')}
            captioned
            options={campaignChoice}
            selectedId={form.campaign}
            onSelect={(campaign) => set({ campaign })}
          />
          <Field
            label={t('mobile.fin2.xe.ad')}
            placeholder={t('mobile.fin2.xe.ad_pick')}
            value={form.ad}
            onChangeText={(ad) => set({ ad })}
            maxLength={60}
            autoCapitalize="none"
            autoCorrect={false}
          />
        </>
      )}
      <CostSplit
        form={form}
        split={split}
        campaigns={hasCampaigns ? { list: campaigns, options: campaignChoice } : null}
      />
    </FormSection>
  );
}
