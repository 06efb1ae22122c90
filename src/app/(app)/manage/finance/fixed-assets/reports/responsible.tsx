import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { joined } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { useFresh } from '@/ui/useFresh';
import { faErr } from '@/workspaces/assets/errors';
import { DrillAsset } from '@/workspaces/assets/report/drill';
import { AssetReport } from '@/workspaces/assets/report/report';
import { asCard, type Slice } from '@/workspaces/assets/report/slices';
import { fetchFaResponsible, RESPONSIBLE_PATH, type ResponsibleReport } from '@/workspaces/assets/reports';
import { amt, statusText } from '@/workspaces/assets/texts';

type Person = ResponsibleReport['rows'][number];
type Item = { person: Person; id: string } | { asset: Person['assets'][number] } | { total: ResponsibleReport };

/** Each person with what he answers for; one of them can be opened. */
function slicesOf(report: ResponsibleReport, open: string | null): Slice<Item>[] {
  const cards = report.rows.flatMap((person) => {
    const id = person.employee_id ?? 'none';
    const assets = id === open ? person.assets : [];
    return asCard<Item>([
      { key: id, person, id },
      ...assets.map((asset) => ({ key: `${id} ${asset.asset_id}`, asset })),
    ]);
  });
  return cards.length > 0 ? [...cards, ...asCard<Item>([{ key: 'total', total: report }])] : [];
}

export default function ResponsibleScreen() {
  const { t } = useTranslation();
  const [open, setOpen] = useState<string | null>(null);
  const answer = useFresh(fetchFaResponsible, { focus: false, errorText: faErr });
  const draw = (item: Item) => {
    if ('total' in item) return <Sums title={t('mobile.fa3.total')} of={item.total} />;
    if ('person' in item) {
      const isOpen = item.id === open;
      return (
        <Sums
          title={item.person.employee || t('mobile.fa3.unassigned')}
          of={item.person}
          open={isOpen}
          onPress={() => setOpen(isOpen ? null : item.id)}
        />
      );
    }
    const { category, location, serial_no, status, cost, nbv } = item.asset;
    const sums = joined(`${t('mobile.fa3.cost')}: ${amt(cost)}`, `${t('mobile.fa3.nbv')}: ${amt(nbv)}`);
    return <DrillAsset asset={item.asset} notes={[joined(category, location, serial_no, statusText(status)), sums]} />;
  };
  return (
    <AssetReport
      hint={t('mobile.fa3.rep_responsible_hint')}
      path={RESPONSIBLE_PATH}
      file="mesul-sexs-uzre"
      answer={answer}
      slices={answer.data ? slicesOf(answer.data, open) : []}
      row={draw}
    />
  );
}

type SumsProps = {
  title: string;
  of: Pick<Person, 'count' | 'cost' | 'accumulated' | 'nbv'>;
  open?: boolean;
  onPress?: () => void;
};

function Sums({ title, of, open, onPress }: SumsProps) {
  const { t } = useTranslation();
  return (
    <View style={{ paddingVertical: 8 }}>
      <Pair bold="both" label={title} value="" open={open} onPress={onPress} />
      <Pair label={t('mobile.fa3.assets_count')} value={of.count} />
      <Pair label={t('mobile.fa3.cost')} value={amt(of.cost)} />
      <Pair label={t('mobile.fa3.accumulated')} value={amt(of.accumulated)} />
      <Pair bold="both" label={t('mobile.fa3.nbv')} value={amt(of.nbv)} />
    </View>
  );
}
