import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { DateField } from '@/ui/dateField';
import { tell } from '@/ui/dialog';
import { Across, SearchBox } from '@/ui/form';
import { joined, unbroken } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { sumMoney } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { toggledSet } from '@/ui/toggled';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import {
  FA_STATUSES,
  type FaFilter,
  type FaRow,
  fetchFaAssets,
  labelFiles,
  registerExcel,
  registerQuery,
} from '@/workspaces/assets/assets';
import { faErr } from '@/workspaces/assets/errors';
import { FaField, useFaDownload } from '@/workspaces/assets/kit';
import { AssetRow } from '@/workspaces/assets/register/row';
import { amt, cardPath, FA, statusText, webOrigin } from '@/workspaces/assets/texts';

const CHIPS = ['active', 'all', ...FA_STATUSES] as const;
type Chip = (typeof CHIPS)[number];

export default function RegisterScreen() {
  const { status } = useParams();
  return <Register key={status} start={CHIPS.find((chip) => chip === status) ?? 'active'} />;
}

/** All that the company owns for long. */
function Register({ start }: { start: Chip }) {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'fixed_assets.manage'));
  const [chip, setChip] = useState<Chip>(start);
  const [more, setMore] = useState<FaFilter>({});
  const [open, setOpen] = useState(false);
  /** Null while none can be chosen. */
  const [picked, setPicked] = useState<ReadonlySet<string> | null>(null);
  const { busy, download } = useFaDownload();

  const filter = { ...more, status: chip === 'all' ? '' : chip };
  const asked = useDebounced(registerQuery(filter), 300);
  const { data, error, refreshing, reload } = useFresh(() => fetchFaAssets(filter), {
    watch: asked,
    errorText: faErr,
  });
  const { q = '', ...narrow } = more;
  const isNarrowed = Object.values(narrow).some(Boolean);

  const press = ({ id }: FaRow) => {
    if (!picked) return router.navigate(cardPath(id));
    setPicked(toggledSet(picked, id));
  };
  const print = async () => {
    const ids = (data ?? []).flatMap(({ id }) => (picked?.has(id) ? [id] : []));
    if (ids.length === 0) return tell(t('mobile.fa3.select_for_labels'));
    for (const { path, name } of labelFiles(ids, webOrigin())) if (!(await download(path, name))) return;
  };
  return (
    <View style={kit.fill}>
      <ListFrame
        items={data}
        keyOf={(asset) => asset.id}
        row={(asset) => <AssetRow asset={asset} picked={picked?.has(asset.id)} onPress={() => press(asset)} />}
        head={
          <>
            {manages && <AddButton label={t('mobile.fa3.new_asset_title')} to={`${FA}/asset-form`} />}
            <SearchBox
              inset
              placeholder={t('mobile.fa3.search_ph')}
              value={q}
              onChangeText={(text) => setMore({ ...more, q: text })}
            />
            <ChipSet
              scroll
              tabs
              look="tint"
              options={CHIPS}
              value={chip}
              onChange={setChip}
              labelOf={(one) =>
                one === 'active' ? t('mobile.fa3.status_active') : one === 'all' ? t('mobile.fa3.all') : statusText(one)
              }
            />
            <View style={kit.wrap}>
              <Button
                size="s"
                look={isNarrowed ? 'fill' : 'soft'}
                icon="filter-variant"
                label={t(isNarrowed ? 'mobile.fa3.m.filters_on' : 'mobile.fa3.m.filters')}
                onPress={() => setOpen(!open)}
              />
              <Button
                size="s"
                look="soft"
                icon="file-excel-outline"
                label={t('mobile.fa3.excel')}
                busy={busy === 'xlsx'}
                disabled={busy !== null}
                onPress={() => download(registerExcel(filter), 'esas-vesaitler.xlsx')}
              />
              <Button
                size="s"
                look="soft"
                icon="qrcode"
                label={t(picked ? 'mobile.fa3.m.cancel_select' : 'mobile.fa3.qr_labels')}
                onPress={() => setPicked(picked ? null : new Set())}
              />
            </View>
            {open && <Filters value={more} onChange={(change) => setMore({ ...more, ...change })} />}
            {data && data.length > 0 && <Totals assets={data} />}
          </>
        }
        error={error}
        errorAbove
        empty={t('mobile.fa3.empty')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
      />
      {picked && (
        <FooterButton
          label={t('mobile.fa3.qr_labels') + (picked.size > 0 ? ` (${picked.size})` : '')}
          busy={busy === 'pdf'}
          disabled={busy !== null || picked.size === 0}
          onPress={print}
          secondaryLabel={t('mobile.fa3.select_all')}
          onSecondary={() => setPicked(new Set(data?.map(({ id }) => id)))}
        />
      )}
    </View>
  );
}

type FiltersProps = { value: FaFilter; onChange: (change: FaFilter) => void };

function Filters({ value, onChange }: FiltersProps) {
  const { t } = useTranslation();
  const all = t('mobile.fa3.all');
  return (
    <Panel>
      <FaField
        from="categories"
        title={t('mobile.fa3.category')}
        none={all}
        value={value.category_id ?? ''}
        onChange={(category_id) => onChange({ category_id })}
      />
      <FaField
        from="locations"
        title={t('mobile.fa3.location')}
        none={all}
        value={value.location_id ?? ''}
        onChange={(location_id) => onChange({ location_id })}
      />
      <FaField
        from="employees"
        title={t('mobile.fa3.responsible')}
        none={all}
        value={value.responsible_id ?? ''}
        onChange={(responsible_id) => onChange({ responsible_id })}
      />
      <Across>
        <DateField
          sheet
          clearable
          label={t('mobile.fa3.acquired_from')}
          value={value.acquired_from ?? ''}
          onChange={(acquired_from) => onChange({ acquired_from })}
        />
        <DateField
          sheet
          clearable
          label={t('mobile.fa3.acquired_to')}
          value={value.acquired_to ?? ''}
          onChange={(acquired_to) => onChange({ acquired_to })}
        />
      </Across>
    </Panel>
  );
}

function Totals({ assets }: { assets: FaRow[] }) {
  const { t } = useTranslation();
  const sum = (name: 'cost' | 'accumulated' | 'nbv') => amt(sumMoney(assets.map((asset) => asset[name])));
  return (
    <Panel gap={4}>
      <Text style={kit.strong}>{t('mobile.fa3.total_n', { n: assets.length })}</Text>
      <Text style={kit.muted}>
        {unbroken(
          joined(
            `${t('mobile.fa3.cost')}: ${sum('cost')}`,
            `${t('mobile.fa3.accumulated_short')}: ${sum('accumulated')}`,
            `${t('mobile.fa3.nbv')}: ${sum('nbv')}`,
          ),
        )}
      </Text>
    </Panel>
  );
}
