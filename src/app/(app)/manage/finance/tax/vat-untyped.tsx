import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { fmtDate, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { fonts } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useLink } from '@/ui/useLink';
import { useParams } from '@/ui/useParams';
import { useRowAction } from '@/ui/useRecord';
import { taxErr } from '@/workspaces/tax/errors';
import { fetchTaxLov } from '@/workspaces/tax/lists';
import { lastMonth } from '@/workspaces/tax/periods';
import { fetchUntypedLines, setLineVatType, type UntypedVatLine } from '@/workspaces/tax/vat';

/** Lines of sales and purchases of which nobody has said yet how VAT treats them. */
export default function VatUntyped() {
  const { t } = useTranslation();
  const now = useToday();
  const period = useParams().period ?? lastMonth(now);
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const load = async () => {
    const lines = await fetchUntypedLines(period);
    const { vat_types = [] } = await fetchTaxLov();
    return { lines, types: vat_types.filter((type) => type !== 'standard') };
  };
  const { data, error, refreshing, reload } = useFresh(load, { question: period });
  return (
    <ListFrame
      items={data?.lines ?? null}
      keyOf={(line) => line.line_id}
      row={(line) => <Line line={line} period={period} types={edits ? (data?.types ?? []) : []} reload={reload} />}
      error={error}
      errorAbove
      empty={t('tax.all_typed')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

type LineProps = { line: UntypedVatLine; period: string; types: string[]; reload: () => unknown };

function Line({ line, period, types, reload }: LineProps) {
  const { t } = useTranslation();
  const link = useLink();
  const { line_id, kind, doc_id, doc_no, date, product, gross } = line;
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.acc3.ui.error'),
    errorText: taxErr,
    row: line,
    still: async (signal) => (await fetchUntypedLines(period, signal)).some((one) => one.line_id === line_id),
  });
  const id = encodeURIComponent(doc_id);
  const to = kind === 'sale' ? `/manage/sales/${id}` : `/manage/finance/tax/purchase/${id}`;
  return (
    <Panel dim={busy !== null}>
      <Tap onPress={link(to as Href)} style={kit.row}>
        <Text style={[kit.muted, kit.fill]}>
          <Text style={[kit.strong, fonts.mono]}>{doc_no ?? doc_id.slice(0, 8)}</Text> {codeText('tax.kind.', kind)}
        </Text>
        <Text style={kit.muted}>{fmtDate(date)}</Text>
      </Tap>
      <View style={kit.row}>
        <Text style={[kit.text, kit.fill]} numberOfLines={2}>
          {product}
        </Text>
        <Text style={kit.amount}>{money(gross)}</Text>
      </View>
      {types.length > 0 && (
        <ChipSet
          options={types}
          value={undefined}
          onChange={(vat_type) => act('type', () => setLineVatType({ kind, line_id, vat_type }))}
          labelOf={(type) => codeText('tax.vat_type.', type)}
          disabled={busy !== null}
        />
      )}
    </Panel>
  );
}
