import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Figure, Figures } from '@/ui/figure';
import { joined, money, unbroken } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { Avatar, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { fetchBusinessCard } from '@/workspaces/customers/customers';
import { custErr } from '@/workspaces/customers/errors';
import type { BusinessBranch, BusinessCard } from '@/workspaces/customers/records';

const TILES = [
  ['tot_debt', 'total_debt'],
  ['tot_advance', 'total_advance', TINT.green.fg],
  ['tot_balance', 'total_balance'],
  ['tot_old', 'total_old_debt', colors.danger],
  ['tot_overdue', 'total_overdue', colors.danger],
] as const;

/** What a business and its branches owe: the sums, then branch by branch. */
export function BusinessBranches({ businessId }: { businessId: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { data, error, reload } = useFresh(() => fetchBusinessCard(businessId), {
    question: businessId,
    focus: false,
    errorText: (e) => custErr(e),
  });
  const openList = () =>
    router.navigate({
      pathname: '/manage/customers/list',
      params: { view: 'branches', business: businessId, status: 'all' },
    });
  return (
    <Panel
      title={t('mobile.cust3.br.card_title')}
      right={
        <Tap onPress={openList}>
          <Text style={kit.link}>{t('mobile.cust3.br.open_in_list')}</Text>
        </Tap>
      }
    >
      <Text style={kit.muted}>{t('mobile.cust3.br.card_hint')}</Text>
      {data ? <Branches card={data} /> : <PageState inline error={error} onRetry={() => reload()} />}
    </Panel>
  );
}

function Branches({ card }: { card: BusinessCard }) {
  const { t } = useTranslation();
  const router = useRouter();
  const own = { debt: numberOf(card.own.debt_amount), advance: numberOf(card.own.advance_amount) };
  const sub = (branch: BusinessBranch) => {
    const amounts = [
      ['debt', branch.debt_amount],
      ['advance', branch.advance_amount],
      ['old', branch.old_debt_amount],
    ] as const;
    const parts = amounts.map(
      ([name, amount]) => numberOf(amount) !== 0 && `${t(`mobile.cust3.br.${name}`)}: ${money(numberOf(amount))}`,
    );
    return joined(branch.branch_type_name, branch.district, ...parts);
  };
  return (
    <>
      <Figures across={2}>
        {TILES.map(([label, field, color]) => {
          const amount = numberOf(card[field]);
          return (
            <Figure
              key={field}
              label={t(`mobile.cust3.br.${label}`)}
              value={money(amount)}
              color={amount === 0 ? undefined : color}
            />
          );
        })}
      </Figures>
      {card.branches.length === 0 && <Text style={kit.muted}>{t('mobile.cust3.br.no_branches')}</Text>}
      {card.branches.map((branch, i) => {
        const name = branch.name || branch.phone || '—';
        return (
          <InnerRow
            key={branch.id}
            first={i === 0}
            lead={<Avatar name={name} />}
            title={name}
            sub={sub(branch)}
            onPress={() => router.navigate({ pathname: '/manage/customers/[id]', params: { id: branch.id } })}
          >
            {branch.status === 'archived' && <Pill label={t('mobile.cust3.br.status_archived')} tone="grey" />}
          </InnerRow>
        );
      })}
      {(own.debt !== 0 || own.advance !== 0) && (
        <Text style={kit.muted}>
          {unbroken(t('mobile.cust3.br.own_row', { debt: money(own.debt), advance: money(own.advance) }))}
        </Text>
      )}
    </>
  );
}
