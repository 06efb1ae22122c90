import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { ChoiceChips } from '@/ui/form';
import { fmtDate, fmtDateTime, joined, NONE, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { toneOf } from '@/ui/theme';
import { fetchNcrs, NCR_STATUSES, type Ncr } from '@/workspaces/manufacturing/ncrs';
import { NCR_TONE, POINT_TONE, RESULT_TONE, specText } from '@/workspaces/manufacturing/quality/specs';
import { DECISIONS, fetchQualityChecks, type QualityCheck } from '@/workspaces/manufacturing/qualityChecks';
import { fetchQualityPoints, type QualityPoint } from '@/workspaces/manufacturing/qualityPoints';

const TABS = ['checks', 'points', 'ncr'] as const;
const RESULTS = ['all', 'pending', ...DECISIONS] as const;
const STATUSES = ['all', ...NCR_STATUSES] as const;
/** What the server is asked for. */
const only = (filter: string) => (filter === 'all' ? undefined : filter);

/** What was checked, what has to be, and what did not pass. */
export default function Quality() {
  const { t } = useTranslation();
  const [tab, setTab] = useState<(typeof TABS)[number]>('checks');
  const [result, setResult] = useState<(typeof RESULTS)[number]>('all');
  const [status, setStatus] = useState<(typeof STATUSES)[number]>('all');
  const checks = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.quality', 'manufacturing.shopfloor'));
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.quality'));
  const tabs = (
    <ChoiceChips
      options={TABS}
      selected={tab}
      onSelect={setTab}
      labelOf={(name) => t(`mobile.mfg2.qual.tab_${name}`)}
    />
  );
  if (tab === 'points') {
    const to = { pathname: '/manufacturing/quality/points/[id]', params: { id: 'new' } } as const;
    return (
      <DataList
        key={tab}
        load={() => fetchQualityPoints()}
        keyExtractor={({ id }) => id}
        searchText={({ name, product_name, operation_name }) => joined(name, product_name, operation_name)}
        renderItem={(point) => <PointRow point={point} opens={manages} />}
        emptyText={t('mobile.mfg2.qual.empty_points')}
        add={manages ? { label: t('mobile.mfg2.qual.new_point_title'), to } : null}
        header={tabs}
      />
    );
  }
  if (tab === 'ncr') {
    const to = { pathname: '/manufacturing/quality/ncr/[id]', params: { id: 'new' } } as const;
    return (
      <DataList
        key={`${tab} ${status}`}
        load={() => fetchNcrs(only(status))}
        keyExtractor={({ id }) => id}
        searchText={({ ncr_no, title, product_name, lot_no }) => joined(ncr_no, title, product_name, lot_no)}
        renderItem={(ncr) => <NcrRow ncr={ncr} />}
        emptyText={t('mobile.mfg2.qual.empty_ncr')}
        add={manages ? { label: t('mobile.mfg2.qual.new_ncr_title'), to } : null}
        header={
          <>
            {tabs}
            <ChoiceChips
              options={STATUSES}
              selected={status}
              onSelect={setStatus}
              labelOf={(name) =>
                t(name === 'all' ? 'mobile.mfg2.qual.all_statuses' : `mobile.mfg2.qual.ncr_status.${name}`)
              }
            />
          </>
        }
      />
    );
  }
  return (
    <DataList
      key={`${tab} ${result}`}
      load={() => fetchQualityChecks(only(result))}
      keyExtractor={({ id }) => id}
      searchText={(check) => joined(check.check_no, check.product_name, check.po_no, check.lot_no, check.point_name)}
      renderItem={(check) => <CheckRow check={check} />}
      emptyText={t('mobile.mfg2.qual.empty_checks')}
      add={checks ? { label: t('mobile.mfg2.qual.new_check_title'), to: '/manufacturing/quality/checks/new' } : null}
      header={
        <>
          {tabs}
          <ChoiceChips
            options={RESULTS}
            selected={result}
            onSelect={setResult}
            labelOf={(name) => t(name === 'all' ? 'mobile.mfg2.qual.all_results' : `mobile.mfg2.qual.result.${name}`)}
          />
        </>
      }
    />
  );
}

function CheckRow({ check }: { check: QualityCheck }) {
  const router = useRouter();
  const { id, point_name, point_type } = check;
  const tone = toneOf(RESULT_TONE, check.result);
  return (
    <ListRow
      icon="check-decagram-outline"
      tint={tone}
      title={joined(check.check_no, check.product_name || point_name || NONE)}
      subLines={3}
      subtitle={joined(
        point_name || codeText('mobile.mfg2.qual.ptype.', point_type),
        check.po_no,
        check.lot_no,
        serverQty(check.qty),
        fmtDateTime(check.checked_at ?? check.created_at),
      )}
      badge={{ label: codeText('mobile.mfg2.qual.result.', check.result), tone }}
      onPress={() => router.navigate({ pathname: '/manufacturing/quality/checks/[id]', params: { id } })}
    />
  );
}

function PointRow({ point, opens }: { point: QualityPoint; opens: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, name, point_type, product_name, frequency, sample_n, specs, active } = point;
  return (
    <ListRow
      icon="clipboard-check-outline"
      tint={toneOf(POINT_TONE, point_type)}
      title={name}
      subLines={4}
      subtitle={joined(
        codeText('mobile.mfg2.qual.ptype.', point_type),
        product_name || t('mobile.mfg2.qual.all_products'),
        frequency === 'sample'
          ? t('mobile.mfg2.qual.freq_sample_n', { n: sample_n })
          : t('mobile.mfg2.qual.freq.every_lot'),
        specs.map((spec) => specText(spec)).join(', '),
      )}
      badge={active ? null : { label: t('mobile.mfg2.qual.inactive'), tone: 'grey' }}
      onPress={
        opens ? () => router.navigate({ pathname: '/manufacturing/quality/points/[id]', params: { id } }) : undefined
      }
    />
  );
}

function NcrRow({ ncr }: { ncr: Ncr }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, status, qty_affected, decision, capa_due } = ncr;
  const tone = toneOf(NCR_TONE, status);
  return (
    <ListRow
      icon="alert-octagon-outline"
      tint={tone}
      title={joined(ncr.ncr_no, ncr.title)}
      subLines={3}
      subtitle={joined(
        ncr.product_name,
        ncr.lot_no,
        numberOf(qty_affected) > 0 && serverQty(qty_affected),
        decision && codeText('mobile.mfg2.qual.ncr_decision.', decision),
        capa_due && `${t('mobile.mfg2.qual.capa_due')} ${fmtDate(capa_due)}`,
      )}
      badge={{ label: codeText('mobile.mfg2.qual.ncr_status.', status), tone }}
      onPress={() => router.navigate({ pathname: '/manufacturing/quality/ncr/[id]', params: { id } })}
    />
  );
}
