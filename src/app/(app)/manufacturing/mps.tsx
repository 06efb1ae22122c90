import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hasPerm, useAuthStore } from '@/core/session';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { FooterButton } from '@/ui/formScreen';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { useAskBack } from '@/ui/useAskBack';
import { useRecord } from '@/ui/useRecord';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { HorizonChips } from '@/workspaces/manufacturing/kit';
import { fetchMps, type Horizon, saveForecast } from '@/workspaces/manufacturing/mps';
import { changesOf, type Edits, hasBadQty, withoutSaved } from '@/workspaces/manufacturing/plan/forecasts';
import { Legend, ProductWeeks } from '@/workspaces/manufacturing/plan/productWeeks';
import { ProductChoice, ProductField } from '@/workspaces/manufacturing/productField';

type Filter = { product: string | null; weeks: Horizon };

/** How much of each product will be sold week by week, and how much has to be made. */
export default function MpsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const plans = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.plan'));
  const [filter, setFilter] = useState<Filter>({ product: null, weeks: 8 });
  const [edits, setEdits] = useState<Edits>({});
  const [saved, setSaved] = useState<number | null>(null);
  const record = useRecord(() => fetchMps(filter.weeks, filter.product), {
    question: `${filter.product} ${filter.weeks}`,
    focus: false,
    errorText: mfgErr,
  });
  const rows = record.data?.rows ?? null;
  const changes = changesOf(rows ?? [], edits);
  const isChanged = plans && changes.length > 0;
  useAskBack(() => isChanged);
  const { bottom } = useSafeAreaInsets();
  const [type] = useState(() => (product: string, week: string, text: string) => {
    setEdits((all) => ({ ...all, [product]: { ...all[product], [week]: text } }));
  });
  const show = async (change: Partial<Filter>) => {
    if (changes.length > 0) {
      const yes = t('mobile.mfg4.mps.discard');
      if (!(await ask({ title: yes, message: t('mobile.mfg4.mps.discard_q'), yes, danger: true }))) return;
    }
    setEdits({});
    setSaved(null);
    setFilter((all) => ({ ...all, ...change }));
  };
  const save = () => {
    setSaved(null);
    if (hasBadQty(changes)) return record.refuse(t('mobile.mfg2.errors.bad_qty'));
    return record.act(
      'save',
      () => saveForecast({ items: changes, weeks: filter.weeks, product_id: filter.product }),
      (answer) => {
        setEdits((all) => withoutSaved(all, changes));
        setSaved(answer && 'saved' in answer ? answer.saved : changes.length);
      },
    );
  };
  return (
    <ProductChoice>
      <KeyboardRoom sink={isChanged ? Math.max(bottom - 10, 0) : 0} style={kit.page}>
        <ListFrame
          items={rows}
          keyOf={({ product_id }) => product_id}
          row={(row) => <ProductWeeks row={row} typed={edits[row.product_id]} onType={type} readOnly={!plans} />}
          head={
            <>
              <Text style={kit.muted}>{t('mobile.mfg4.mps.subtitle')}</Text>
              <ProductField
                title={t('mobile.mfg4.mps.product')}
                none={t('mobile.mfg4.mps.all_products')}
                value={filter.product}
                onChange={(product) => product !== filter.product && show({ product })}
              />
              <HorizonChips value={filter.weeks} onChange={(weeks) => weeks !== filter.weeks && show({ weeks })} />
              {saved !== null && (
                <Notice
                  tone="green"
                  text={t('mobile.mfg4.mps.saved', { count: saved })}
                  onClose={() => setSaved(null)}
                />
              )}
            </>
          }
          empty={t('mobile.mfg4.mps.empty')}
          error={record.error}
          errorAbove
          refreshing={record.refreshing}
          onRefresh={() => record.reload(true)}
          foot={
            <>
              {!!rows?.length && <Legend />}
              <Button
                look="soft"
                tone="grey"
                leads
                icon="chart-timeline-variant"
                label={t('mobile.mfg4.mps.open_mrp')}
                onPress={() => router.navigate('/manufacturing/mrp/run')}
              />
            </>
          }
        />
        {record.refusal && <Notice tone="red" text={record.refusal} onClose={() => record.refuse(null)} />}
        {isChanged && (
          <FooterButton
            label={t('mobile.mfg4.mps.save', { count: changes.length })}
            busy={record.busy !== null}
            onPress={save}
          />
        )}
      </KeyboardRoom>
    </ProductChoice>
  );
}
