import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { fmtDate, joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { numberOf } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { Holiday, NewHoliday, NO_HOLIDAY } from '@/workspaces/tax/setting/holidays';
import { deadlineText, rateName } from '@/workspaces/tax/setting/labels';
import { fetchTaxHolidays, fetchTaxRates, fetchTaxRules, type TaxRate, type TaxRule } from '@/workspaces/tax/settings';

const TAX = '/manage/finance/tax';
const TABS = ['rules', 'rates', 'holidays'] as const;

/** When taxes are due, at which rates, and the days on which nothing is. */
export default function TaxSettings() {
  const { t } = useTranslation();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const [tab, setTab] = useState<(typeof TABS)[number]>('rules');
  const [typed, setTyped] = useState(NO_HOLIDAY); // outlives a look at another tab
  const load = async () => {
    const [rules, rates, holidays] = await Promise.all([fetchTaxRules(), fetchTaxRates(), fetchTaxHolidays()]);
    return { rules, rates, holidays };
  };
  const { data, error, refreshing, reload } = useFresh(load);
  const frame = {
    error,
    errorAbove: true,
    empty: t('mobile.mgmt.empty'),
    refreshing,
    onRefresh: () => reload(true),
    keyOf: ({ id }: { id: string }) => id,
  };
  const tabs = (
    <ChipSet
      tabs
      look="segment"
      options={TABS}
      value={tab}
      onChange={setTab}
      labelOf={(one) => t(`tax.settings_tab.${one}`)}
    />
  );
  const hint = (text: string) => <Text style={kit.muted}>{text}</Text>;
  if (tab === 'holidays') {
    return (
      <ListFrame
        {...frame}
        items={data?.holidays ?? null}
        row={(holiday) => <Holiday holiday={holiday} edits={edits} reload={reload} />}
        head={
          <>
            {tabs}
            {hint(t('tax.weekend_rule'))}
            {edits && data && <NewHoliday typed={typed} onType={setTyped} reload={reload} />}
          </>
        }
      />
    );
  }
  if (tab === 'rates') {
    return (
      <ListFrame
        {...frame}
        items={data?.rates ?? null}
        row={(rate) => <Rate rate={rate} />}
        head={
          <>
            {edits && <AddButton label={t('tax.new_rate')} to={`${TAX}/rate/new`} />}
            {tabs}
            {hint(t('tax.rates_hint'))}
          </>
        }
      />
    );
  }
  return (
    <ListFrame
      {...frame}
      items={data?.rules ?? null}
      row={(rule) => <Rule rule={rule} />}
      head={
        <>
          {edits && <AddButton label={t('tax.new_rule')} to={`${TAX}/rule/new`} />}
          {tabs}
          {hint(t('tax.rules_hint'))}
        </>
      }
    />
  );
}

function Rule({ rule }: { rule: TaxRule }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, tax_code, frequency, enabled, valid_from, confirmed } = rule;
  return (
    <Tap
      onPress={() => router.navigate(`${TAX}/rule/${encodeURIComponent(id)}`)}
      style={[kit.card, { padding: 14, gap: 3 }]}
    >
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{codeText('tax.code.', tax_code)}</Text>
        <Pill
          label={t(enabled ? 'common.status_active' : 'common.status_inactive')}
          tone={enabled ? 'green' : 'grey'}
        />
      </View>
      <Text style={kit.muted}>
        {joined(codeText('tax.freq.', frequency), `${t('tax.valid_from')} ${fmtDate(valid_from)}`)}
      </Text>
      <Text style={kit.text}>
        {`${t('tax.return_due')}: ${deadlineText(rule.return_day, rule.return_month_offset)}`}
      </Text>
      <Text style={kit.text}>{`${t('tax.pay_due')}: ${deadlineText(rule.pay_day, rule.pay_month_offset)}`}</Text>
      <Confirmed value={confirmed} />
    </Tap>
  );
}

function Rate({ rate }: { rate: TaxRate }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, code, threshold, valid_from, note, confirmed } = rate;
  return (
    <Tap
      onPress={() => router.navigate(`${TAX}/rate/${encodeURIComponent(id)}`)}
      style={[kit.card, { padding: 14, gap: 3 }]}
    >
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{rateName(code)}</Text>
        <Text style={kit.amount}>{numberOf(rate.rate)}</Text>
      </View>
      <Text style={kit.muted}>
        {joined(
          code,
          `${t('tax.valid_from')} ${fmtDate(valid_from)}`,
          threshold !== null && `${t('tax.threshold')} ${threshold}`,
        )}
      </Text>
      {note && <Text style={kit.muted}>{codeText('tax.seed_note.', note)}</Text>}
      <Confirmed value={confirmed} />
    </Tap>
  );
}

function Confirmed({ value }: { value: boolean }) {
  const { t } = useTranslation();
  return value ? (
    <Pill label={t('tax.confirmed')} tone="green" />
  ) : (
    <Pill label={t('tax.confirm_with_accountant')} tone="orange" />
  );
}
