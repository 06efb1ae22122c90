import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { fmtDate, joined } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { type FixedAsset, fetchFaAsset, STATUS_TONE } from '@/workspaces/assets/assets';
import { Actions } from '@/workspaces/assets/card/actions';
import { Events } from '@/workspaces/assets/card/events';
import { General } from '@/workspaces/assets/card/general';
import { Repairs } from '@/workspaces/assets/card/repairs';
import { Schedule } from '@/workspaces/assets/card/schedule';
import { Tax } from '@/workspaces/assets/card/tax';
import { faErr } from '@/workspaces/assets/errors';
import { amt, disposalKindText, disposalPath, disposalStatusText, statusText } from '@/workspaces/assets/texts';

const TABS = ['general', 'schedule', 'events', 'tax', 'service'] as const;
type Tab = (typeof TABS)[number];

export default function AssetScreen() {
  const { id = '', tab } = useParams();
  return <AssetCard key={id} id={id} first={TABS.find((one) => one === tab) ?? 'general'} />;
}

/** One thing that the company owns for long: its value, its plan, its history. */
function AssetCard({ id, first }: { id: string; first: Tab }) {
  const { t } = useTranslation();
  const [tab, setTab] = useState(first);
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'fixed_assets.manage'));
  const card = useRecord(() => fetchFaAsset(id), { errorText: faErr });
  useHeader({ title: card.data?.asset_no ?? '' });
  return (
    <RecordPage record={card}>
      {(asset) => (
        <>
          <Panel gap={4}>
            <Text style={kit.heading}>{asset.name}</Text>
            <Text style={kit.muted}>{asset.asset_no}</Text>
            <Pill tone={toneOf(STATUS_TONE, asset.status)} label={statusText(asset.status)} />
          </Panel>
          <Actions asset={asset} />
          <Disposals asset={asset} />
          <ChipSet
            tabs
            look="tint"
            options={TABS}
            value={tab}
            onChange={setTab}
            labelOf={(one) => t(`mobile.fa3.tab.${one}`)}
          />
          {tab === 'general' && <General asset={asset} />}
          {tab === 'schedule' && <Schedule asset={asset} />}
          {tab === 'events' && <Events asset={asset} />}
          {tab === 'tax' && <Tax id={id} />}
          {tab === 'service' && (
            <Repairs id={id} edits={manages} adds={manages && !['sold', 'written_off'].includes(asset.status)} />
          )}
        </>
      )}
    </RecordPage>
  );
}

function Disposals({ asset: { disposals } }: { asset: FixedAsset }) {
  const router = useRouter();
  return disposals
    .filter(({ status }) => status !== 'rejected')
    .map(({ id, kind, doc_no, date, amount_incl_vat: amount, customer, status }) => (
      <Notice
        key={id}
        tone={status === 'pending' ? 'orange' : 'grey'}
        text={joined(
          ...[disposalKindText(kind), doc_no, fmtDate(date), numberOf(amount) > 0 && amt(amount)],
          ...[customer, disposalStatusText(status)],
        )}
        onPress={() => router.navigate(disposalPath(id))}
      />
    ));
}
