import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { decimal, fmtDate, joined } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import type { FixedAsset } from '../assets';
import { EntryLink } from '../kit';
import { amt, catLabel, methodText, sourceText, taxGroupText } from '../texts';
import { monthlyText } from './rules';

export function General({ asset }: { asset: FixedAsset }) {
  const { t } = useTranslation();
  return (
    <>
      <MainData asset={asset} />
      <Value asset={asset} />
      <Text style={kit.muted}>{t('mobile.fa3.qr_hint')}</Text>
    </>
  );
}

function MainData({ asset }: { asset: FixedAsset }) {
  const { t } = useTranslation();
  const marks = joined(asset.serial_no, asset.vin, asset.plate_no);
  const dayOf = (day?: string | null) => day && fmtDate(day);
  return (
    <Panel title={t('mobile.fa3.main_data')} gap={4}>
      <Pair none="—" label={t('mobile.fa3.category')} value={catLabel(asset)} />
      <Pair none="—" label={t('mobile.fa3.tax_group')} value={asset.tax_group && taxGroupText(asset.tax_group)} />
      <Pair none="hide" label={t('mobile.fa3.serial_vin')} value={marks} />
      <Pair none="—" label={t('mobile.fa3.supplier')} value={asset.supplier} />
      <Pair none="—" label={t('mobile.fa3.location')} value={asset.location} />
      <Pair none="—" label={t('mobile.fa3.responsible')} value={asset.responsible} />
      <Pair none="—" label={t('mobile.fa3.acquisition_date')} value={dayOf(asset.acquisition_date)} />
      <Pair none="—" label={t('mobile.fa3.commissioning_date')} value={dayOf(asset.commissioning_date)} />
      <Pair none="—" label={t('mobile.fa3.source')} value={asset.source && sourceText(asset.source)} />
      {asset.quantity > 1 && <Pair label={t('mobile.fa3.quantity')} value={asset.quantity} />}
      <Pair none="hide" label={t('mobile.fa3.split.from')} value={asset.split_from?.asset_no} />
      {asset.property_tax_exempt && <Pair label={t('mobile.fa3.property_exempt')} value={t('mobile.fa3.yes')} />}
      {asset.ic_transfers.map(({ id, direction, doc_no, company, counterpart_asset_no }) => (
        <Pair
          key={id}
          label={t(`mobile.fa3.ic.dir.${direction}`)}
          value={joined(doc_no, company, counterpart_asset_no)}
        />
      ))}
      <Pair none="—" label={t('mobile.fa3.expense_account')} value={joined(asset.expense_account, asset.cost_center)} />
      <Pair none="hide" label={t('mobile.fa3.offset_account')} value={asset.offset_account} />
      <Pair none="hide" label={t('mobile.fa3.note')} value={asset.note} />
      {asset.legacy_tax_asset_id && <Text style={kit.muted}>{t('mobile.fa3.migrated_hint')}</Text>}
    </Panel>
  );
}

function Value({ asset }: { asset: FixedAsset }) {
  const { t } = useTranslation();
  const { salvage_pct_category: share, useful_life_months: count, acquisition_entry, commission_entry } = asset;
  const byCategory = share == null ? '' : ` (${t('mobile.fa3.category_pct', { pct: decimal(numberOf(share)) })})`;
  const beside = (label: string, amount: FixedAsset['cost']) =>
    numberOf(amount) !== 0 && <Pair label={label} value={amt(amount)} />;
  return (
    <Panel title={t('mobile.fa3.value_block')} gap={4}>
      <Pair bold="both" label={t('mobile.fa3.cost')} value={amt(asset.cost)} />
      <Pair label={t('mobile.fa3.salvage')} value={amt(asset.salvage) + byCategory} />
      <Pair
        label={t('mobile.fa3.life')}
        value={joined(t('mobile.fa3.months_count', { count }), methodText(asset.method))}
      />
      {beside(t('mobile.fa3.opening_accumulated'), asset.opening_accumulated)}
      <Pair none="—" label={t('mobile.fa3.monthly')} value={monthlyText(asset)} />
      <Pair
        none="—"
        label={t('mobile.fa3.dep_start')}
        value={asset.depreciation_start && fmtDate(asset.depreciation_start)}
      />
      <Pair label={t('mobile.fa3.accumulated')} value={amt(asset.accumulated)} />
      {beside(t('mobile.fa3.reval.reserve'), asset.revaluation_reserve)}
      {beside(t('mobile.fa3.reval.impairment_total'), asset.impairment_loss)}
      <Pair bold="both" label={t('mobile.fa3.nbv_today')} value={amt(asset.nbv)} />
      {acquisition_entry && <EntryLink label={t('mobile.fa3.acq_entry')} {...numbered(acquisition_entry)} />}
      {commission_entry && <EntryLink label={t('mobile.fa3.com_entry')} {...numbered(commission_entry)} />}
    </Panel>
  );
}

/** An entry without a number goes by the beginning of its id. */
export const numbered = ({ id, doc_no }: { id: string; doc_no?: string | null }) => ({
  id,
  number: doc_no || id.slice(0, 8),
});
