import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { joined, money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import type { BusinessBranch } from '@/workspaces/customers/records';
import type { BusinessPaymentLine } from '../businessPayments';
import type { Shares } from '../payment/split';
import { before, byDebts, sharesOf } from './branches';
import { BranchRow } from './branchRow';

type Props = {
  branches: readonly BusinessBranch[];
  /** What a payment that is being corrected has given to whom. */
  lines: readonly BusinessPaymentLine[] | null;
  total: number;
  typed: Shares;
  onChange: (change: (typed: Shares) => Shares) => void;
};

/** Splits a payment over the branches of a business. */
export function SplitCard({ branches, lines, total, typed, onChange }: Props) {
  const { t } = useTranslation();
  const own = new Map(lines?.map((line) => [line.branch_customer_id, line]));
  const rows = branches.map((branch) => ({ ...branch, ...before(branch, own.get(branch.id)) }));
  const onShare = (id: string, share: string) => onChange((now) => ({ ...now, [id]: share }));
  return (
    <Panel title={t('mobile.fin2.bp.split')}>
      <View style={kit.wrap}>
        <Button
          look="soft"
          size="s"
          label={t('mobile.fin2.bp.fill')}
          disabled={total <= 0}
          onPress={() => onChange(() => byDebts(rows, total))}
        />
        <Button look="soft" size="s" label={t('mobile.fin2.bp.clear')} onPress={() => onChange(() => ({}))} />
      </View>
      <Text style={kit.muted}>{t(rows.length > 0 ? 'mobile.fin2.bp.hint' : 'mobile.cust3.br.no_branches')}</Text>
      {rows.map((row) => (
        <BranchRow
          key={row.id}
          id={row.id}
          name={row.name || row.phone || '—'}
          about={joined(row.doc_no, row.district)}
          debt={row.debt}
          advance={row.advance}
          corrects={lines !== null}
          share={typed[row.id] ?? ''}
          onShare={onShare}
        />
      ))}
      <Status total={total} {...sharesOf(branches, typed, total)} />
    </Panel>
  );
}

function Status({ total, shared, left }: { total: number; shared: number; left: number }) {
  const { t } = useTranslation();
  const over = (amount: number) => t('mobile.fin2.bp.over', { amount: money(amount) });
  const wrong =
    total <= 0
      ? `${t('mobile.fin2.bp.enter_amount')} ${shared > 0 ? over(shared) : ''}`.trim()
      : left > 0
        ? t('mobile.fin2.bp.left', { amount: money(left) })
        : left < 0 && over(-left);
  return (
    <>
      <Pair bold="both" line="above" label={t('mobile.fin2.bp.total_shares')} value={money(shared)} />
      {wrong ? (
        <Text style={kit.error}>{wrong}</Text>
      ) : (
        <Text style={[kit.strong, { color: TINT.green.fg }]}>{`✓ ${t('mobile.fin2.bp.ok')}`}</Text>
      )}
    </>
  );
}
