import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fetchPlaces } from '@/core/company/places';
import { DayField } from '@/ui/dayField';
import { Across } from '@/ui/form';
import { fmtDateTime, joined, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import {
  type CreditDayFilter,
  type CreditDayReport,
  type CreditDayRow,
  type CreditDaySale,
  DAY_FIGURES,
  fetchAllCreditPartners,
  fetchCreditDayReport,
  SALE_FIGURES,
} from '@/workspaces/credit/calls';
import { dayEntries, groupLabel, periodText, shortId } from '@/workspaces/credit/dayReport';
import { creditErr } from '@/workspaces/credit/errors';
import { saleCard } from '@/workspaces/credit/kit';

type Chosen = Record<keyof CreditDayFilter, string | null>;
/** A day that nobody has chosen follows the calendar. */
const TODAY: Chosen = { date_from: null, date_to: null, location_id: null, cashier_id: null, partner_id: null };
const ANY_DAY = { sheet: true, after: '1999-12-31', until: '2100-12-31' };

export default function CreditDayReportScreen() {
  const { t } = useTranslation();
  const now = useToday();
  const [chosen, setChosen] = useState(TODAY);
  const set = (change: Partial<typeof TODAY>) => setChosen({ ...chosen, ...change });
  const filter: CreditDayFilter = { ...chosen, date_from: chosen.date_from ?? now, date_to: chosen.date_to ?? now };
  const [seller, setSeller] = useState<CreditDayReport['cashiers'][number] | null>(null); // stays in the list
  const [open, setOpen] = useState<string | null>(null);
  const { data: stores } = useFresh(fetchPlaces, { focus: false });
  const { data: partners } = useFresh(fetchAllCreditPartners, { focus: false });
  const {
    data: report,
    error,
    refreshing,
    reload,
  } = useFresh(() => fetchCreditDayReport(filter), { watch: JSON.stringify(filter), errorText: creditErr });

  const listed = report?.cashiers ?? [];
  const sellers = seller && !listed.some((one) => one.id === seller.id) ? [...listed, seller] : listed;
  const withAll = (rows: readonly { id: string; name: string | null }[] | null | undefined) => [
    { id: null, label: t('mobile.kredit4.day.all') },
    ...(rows ?? []).map(({ id, name }) => ({ id, label: name || shortId(id) })),
  ];
  return (
    <ListFrame
      items={report && dayEntries(report, open)}
      keyOf={(entry) => entry.key}
      row={({ group, sale }) =>
        sale ? (
          <Sale sale={sale} />
        ) : (
          <Group
            group={group}
            period={group.key === open && report ? periodText(report) : null}
            onPress={() => setOpen(group.key === open ? null : group.key)}
          />
        )
      }
      error={error}
      errorAbove
      empty={t('mobile.kredit4.day.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          <Across>
            <DayField
              {...ANY_DAY}
              label={t('mobile.kredit4.date_from')}
              value={filter.date_from}
              onChange={(day) => set({ date_from: day || null })}
            />
            <DayField
              {...ANY_DAY}
              label={t('mobile.kredit4.date_to')}
              value={filter.date_to}
              onChange={(day) => set({ date_to: day || null })}
            />
          </Across>
          <SelectField
            captioned
            title={t('mobile.kredit4.day.store')}
            icon="store-outline"
            options={withAll(stores)}
            selectedId={filter.location_id}
            onSelect={(location_id) => set({ location_id })}
          />
          <Across>
            <SelectField
              captioned
              title={t('mobile.kredit4.day.seller')}
              options={withAll(sellers)}
              selectedId={filter.cashier_id}
              onSelect={(cashier_id) => {
                setSeller(sellers.find((one) => one.id === cashier_id) ?? null);
                set({ cashier_id });
              }}
            />
            <SelectField
              captioned
              title={t('mobile.kredit4.pay.partner')}
              options={withAll(partners)}
              selectedId={filter.partner_id}
              onSelect={(partner_id) => set({ partner_id })}
            />
          </Across>
        </>
      }
      foot={
        <>
          {report && report.rows.length > 0 && <Group group={report.total} />}
          <Text style={kit.muted}>{t('mobile.kredit4.day.hint')}</Text>
          {report?.truncated && <Notice tone="orange" text={t('mobile.kredit4.day.truncated')} />}
        </>
      }
    />
  );
}

type GroupProps = {
  group: CreditDayRow;
  /** Given when the sales of the group stand below it. */
  period?: string | null;
  onPress?: () => void;
};

function Group({ group, period, onPress }: GroupProps) {
  const { t } = useTranslation();
  return (
    <View style={[s.card, !onPress && s.total, period != null && s.open]}>
      <Tap onPress={onPress} style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.title}>{groupLabel(group)}</Text>
          <Text style={kit.muted}>{t('mobile.kredit4.day.count_n', { count: group.count })}</Text>
        </View>
        <Text style={kit.amount}>{money(group.profit)}</Text>
        {onPress && <Icon name={period != null ? 'chevron-up' : 'chevron-down'} size={22} color={colors.textMuted} />}
      </Tap>
      <View>
        {DAY_FIGURES.map((name) => (
          <Pair
            key={name}
            bold={name === 'profit' ? 'both' : undefined}
            label={t(`mobile.kredit4.day.${name}`)}
            value={money(group[name])}
          />
        ))}
      </View>
      {period != null && <Text style={kit.strong}>{`${groupLabel(group)} · ${period}`}</Text>}
    </View>
  );
}

function Sale({ sale }: { sale: CreditDaySale }) {
  const { t } = useTranslation();
  const router = useRouter();
  const contract = sale.contract_no && `${t('mobile.kredit4.pay.contract_no')} ${sale.contract_no}`;
  const by = joined(sale.cashier_name, contract);
  return (
    <Tap onPress={() => router.navigate(saleCard(sale.sale_id))} style={[s.card, s.sale]}>
      <View style={kit.row}>
        <Text style={[kit.link, kit.fill]}>{sale.doc_no || shortId(sale.sale_id)}</Text>
        <Text style={kit.muted}>{fmtDateTime(sale.at)}</Text>
      </View>
      {by !== '' && <Text style={kit.muted}>{by}</Text>}
      <View>
        {SALE_FIGURES.map((name) => (
          <Pair
            key={name}
            bold={name === 'profit' ? 'both' : undefined}
            label={t(`mobile.kredit4.day.${name}`)}
            value={money(sale[name])}
          />
        ))}
      </View>
    </Tap>
  );
}

const s = StyleSheet.create({
  card: { ...kit.card, padding: 14, gap: 8 },
  total: { backgroundColor: colors.well },
  open: { borderWidth: 2, borderColor: colors.primary, padding: 13 },
  sale: { marginLeft: 12 },
});
