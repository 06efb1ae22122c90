import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { joined, money, serverQty } from '@/ui/format';
import { HeaderPill } from '@/ui/header';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { FitCard } from '@/workspaces/avto/part/fitCard';
import { kindTone, useInBasket } from '@/workspaces/avto/part/partRow';
import { RelatedParts } from '@/workspaces/avto/part/relatedCard';
import { StockCard } from '@/workspaces/avto/part/stockCard';
import { numberKind } from '@/workspaces/avto/part/texts';
import { type AvtoPart, fetchPart, rowOf } from '@/workspaces/avto/parts';
import { usePartsBasket } from '@/workspaces/avto/partsBasket';
import { avtoPartsErr } from '@/workspaces/avto/partsErrors';

export default function PartCard() {
  const { id = '' } = useParams();
  return <Card key={id} id={id} />;
}

function Card({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const keeps = useAuthStore((s) => hasPerm(s.claims, 'avto.parts'));
  const record = useRecord(() => fetchPart(id), { errorText: avtoPartsErr });
  const open = (page: string, more: object = {}) =>
    router.navigate(`/avto/parts/${page}?${new URLSearchParams({ id, ...more })}`);
  const isThere = record.data !== null;
  useHeader({
    title: record.data?.name ?? '',
    headerRight:
      keeps && isThere
        ? () => <HeaderPill icon="pencil-outline" label={t('avto.edit')} onPress={() => open('edit')} />
        : undefined,
  });
  return (
    <RecordPage record={record}>
      {(part) => (
        <>
          <Head part={part} />
          <Prices part={part} />
          <StockCard part={part} record={record} />
          {part.numbers.length > 0 && (
            <Panel title={t('partsA.numbers')} gap={2}>
              {part.numbers.map((one) => (
                <Pair key={one.id} label={numberKind(one)} value={one.number} bold="value" />
              ))}
            </Panel>
          )}
          <FitCard part={part} />
          <RelatedParts part={part} record={record} keeps={keeps} />
          {keeps && (
            <>
              <Button look="soft" icon="link-variant" label={t('partsA.link_title')} onPress={() => open('link')} />
              <Text style={kit.muted}>{t('partsA.numbers_hint')}</Text>
              <SectionLabel>{t('mobile.avto2.history')}</SectionLabel>
              <View style={kit.row}>
                {(['movements', 'sales'] as const).map((tab) => (
                  <View key={tab} style={kit.fill}>
                    <Button look="soft" label={t(`partsA.tab_${tab}`)} onPress={() => open('history', { tab })} />
                  </View>
                ))}
              </View>
            </>
          )}
        </>
      )}
    </RecordPage>
  );
}

function Head({ part }: { part: AvtoPart }) {
  const { t } = useTranslation();
  const router = useRouter();
  const count = useInBasket(part.id);
  const row = rowOf(part);
  return (
    <Panel>
      <Text style={kit.heading}>{part.name}</Text>
      <View style={[kit.wrap, { alignItems: 'center' }]}>
        {part.part_kind && <Pill label={codeText('partsA.k_', part.part_kind)} tone={kindTone(part.part_kind)} />}
        <Text style={kit.muted}>{joined(part.part_brand, part.category)}</Text>
      </View>
      {part.barcode && <Text style={kit.muted}>{`${t('partsA.barcode')}: ${part.barcode}`}</Text>}
      <Button
        icon="cart-plus"
        label={t('partsA.to_basket') + (count > 0 ? ` (${count})` : '')}
        disabled={Number(row.available) <= 0}
        onPress={() => usePartsBasket.getState().add(row)}
      />
      {count > 0 && (
        <Tap role="link" onPress={() => router.replace('/avto/parts/counter')}>
          <Text style={kit.link}>{t('mobile.avto.go_counter')}</Text>
        </Tap>
      )}
    </Panel>
  );
}

function Prices({ part: { prices } }: { part: AvtoPart }) {
  const { t } = useTranslation();
  const { retail, service, wholesale, cost, margin_pct } = prices;
  return (
    <Panel title={t('partsA.prices')} gap={2}>
      <Pair label={t('partsA.retail')} value={money(retail)} bold="value" />
      <Pair label={t('partsA.service_price')} value={money(service)} />
      <Pair label={t('partsA.wholesale')} value={money(wholesale)} />
      {cost != null && <Pair label={t('partsA.avg_cost')} value={money(cost)} />}
      {margin_pct != null && <Pair label={t('partsA.margin')} value={`${serverQty(margin_pct)}%`} />}
    </Panel>
  );
}
