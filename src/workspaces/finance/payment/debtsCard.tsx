/*
 * Lists the open debts of a payer with the part of the payment that each one gets, and says below
 * whether too much is split or something stays as an advance. The amounts arrive worked out in
 * `split`, whose `parts` are matched to `debts` by position, so both must come from the same list
 * in the same order. Nothing is kept here: `typed` decides between plain figures and inputs, and
 * what the user does goes back through `onType` and `onManual`.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { fmtDate, inCurrency, joined, money, unbroken } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import type { OpenReceivable } from '@/workspaces/customers/receivables';
import { ShareInput } from './shareInput';
import type { Shares, splitOf } from './split';

type RowProps = {
  id: string;
  label: string;
  sub: string;
  paid: number;
  /**
   * Undefined makes the row a plain figure; an empty string is an input that is not filled in yet.
   */
  typed?: string;
  onType: (id: string, share: string) => void;
};

/**
 * A keystroke in one share changes the props of that row alone, so the others need not be drawn
 * again. This holds only while the caller passes the same `onType` function from one render to the
 * next.
 */
const DebtRow = memo(function DebtRow({ id, label, sub, paid, typed, onType }: RowProps) {
  return (
    <View style={[kit.row, styles.row]}>
      <View style={kit.fill}>
        <Text style={kit.strong}>{label}</Text>
        <Text style={kit.muted}>{unbroken(sub)}</Text>
      </View>
      {typed === undefined ? (
        <Text style={kit.amount}>{money(paid)}</Text>
      ) : (
        <ShareInput name={label} value={typed} onChange={(share) => onType(id, share)} />
      )}
    </View>
  );
});

type Props = {
  hasPayer: boolean;
  /** Null while they are not known. */
  debts: readonly OpenReceivable[] | null;
  error: string | null;
  onRetry: () => Promise<unknown>;
  /**
   * The sign of `ahead` chooses the message: -10 means that the shares exceed the payment, while
   * 40, from 250 paid on debts of 210, is an advance. The advance is held back until `debts` are
   * known, since without them the whole payment could look like one.
   */
  split: ReturnType<typeof splitOf>;
  typed: Shares | null;
  onType: (id: string, share: string) => void;
  /** Types the split over, or leaves it to the order of the debts again; not for a payment in another currency. */
  onManual?: (manual: boolean) => void;
  foreign: boolean;
};

/** Which debts a payment will close. */
export function DebtsCard({ hasPayer, debts, error, onRetry, split, typed, onType, onManual, ...p }: Props) {
  const { t } = useTranslation();
  // A payment in manats needs the hint as well when at least one of the debts is in a currency.
  const foreign = p.foreign || debts?.some((debt) => debt.currency_code);
  return (
    <Panel
      title={t('mobile.fin2.pay.closes')}
      right={
        onManual &&
        debts &&
        debts.length > 0 && (
          <Button
            look="soft"
            size="s"
            label={t(typed ? 'mobile.fin2.pay.auto' : 'mobile.fin2.pay.edit_split')}
            onPress={() => onManual(!typed)}
          />
        )
      }
    >
      {!hasPayer && <Text style={kit.muted}>{t('mobile.fin2.pay.pick_first')}</Text>}
      {hasPayer && !debts && (error ? <PageState inline error={error} onRetry={onRetry} /> : <Text>…</Text>)}
      {debts?.length === 0 && <Text style={kit.muted}>{t('mobile.fin2.pay.no_debts')}</Text>}
      {debts?.map((debt, i) => (
        <DebtRow
          key={debt.receivable_id}
          id={debt.receivable_id}
          label={debt.doc_no || '—'}
          sub={joined(
            fmtDate(debt.due_date),
            t('mobile.fin2.pay.remaining', { amount: money(debt.remaining) }),
            debt.currency_code && debt.remaining_fc != null && inCurrency(debt.remaining_fc, debt.currency_code),
          )}
          paid={split.parts[i]}
          typed={typed ? (typed[debt.receivable_id] ?? '') : undefined}
          onType={onType}
        />
      ))}
      {split.ahead < 0 && <Text style={kit.error}>{t('mobile.fin2.pay.over')}</Text>}
      {hasPayer && foreign && <Text style={kit.muted}>{t('mobile.fin2.fx.pay_hint')}</Text>}
      {debts && split.ahead > 0 && (
        <Text style={[kit.strong, { color: TINT.green.fg }]}>
          {t('mobile.fin2.pay.advance', { amount: money(split.ahead) })}
        </Text>
      )}
    </Panel>
  );
}

/**
 * The padding stands after the spread so that it wins over one that `kit.divided` may bring.
 */
const styles = StyleSheet.create({ row: { ...kit.divided, paddingTop: 8 } });
