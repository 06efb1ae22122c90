import { useTranslation } from 'react-i18next';
import { useMenuAllowed } from '@/core/access';
import { Button } from '@/ui/button';
import { fmtDate, joined, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { MenuGroup, MenuRow, Pill } from '@/ui/rows';
import type { CustomerProfile } from '@/workspaces/customers/records';
import type { Open } from '@/workspaces/customers/useOpen';
import type { ConsignmentPlacement } from '@/workspaces/distribution/settlements';
import type { InboxItem } from '@/workspaces/field/inbox';
import { owed } from './pieces';
import { n, qtyText } from './rules';

type WaitingProps = { amount: number; requests: readonly InboxItem[]; open: Open };

/** What the office has still to approve. */
export function Waiting({ amount, requests, open }: WaitingProps) {
  const { t } = useTranslation();
  const docs = requests.map((item) => item.doc_no).filter(Boolean);
  return (
    <>
      {amount > 0 && (
        <Notice tone="orange" icon="clock-outline" text={t('mobile.pay.pending_line', { amount: money(amount) })} />
      )}
      {requests.length > 0 && (
        <Notice
          tone="orange"
          icon="clock-outline"
          text={t('mobile.field.waiting_banner', { n: requests.length, docs: docs.join(', ') || '—' })}
          onPress={() => open('/field/requests', { status: 'pending' })}
        />
      )}
    </>
  );
}

type InTransitProps = { placements: readonly ConsignmentPlacement[]; onConfirm?: () => void };

export function InTransit({ placements, onConfirm }: InTransitProps) {
  const { t } = useTranslation();
  if (placements.length === 0) return null;
  return (
    <Panel title={t('mobile.dist.in_transit_title')} gap={0}>
      {placements.map((one, i) => (
        <InnerRow
          key={one.id}
          first={i === 0}
          title={joined(one.doc_no || '—', fmtDate(one.placement_date))}
          sub={joined(qtyText(one.total_qty), money(n(one.total_value)))}
          right={<Pill tone="blue" label={t('dist.place_status.in_transit')} />}
        />
      ))}
      {onConfirm && (
        <Button icon="package-variant-closed-check" label={t('mobile.field.confirm_delivery')} onPress={onConfirm} />
      )}
    </Panel>
  );
}

export function AccountCard({ profile }: { profile: CustomerProfile }) {
  const { t } = useTranslation();
  const { current_balance, available_credit, overdue_amount } = profile.financial_summary;
  return (
    <Panel title={t('mobile.customers.account')} gap={2}>
      <Pair
        label={t('mobile.customers.current_balance')}
        value={money(n(current_balance))}
        color={owed(n(current_balance))}
        bold="value"
      />
      {available_credit != null && (
        <Pair label={t('mobile.customers.available_credit')} value={money(n(available_credit))} />
      )}
      <Pair label={t('mobile.customers.overdue')} value={money(n(overdue_amount))} color={owed(n(overdue_amount))} />
      <Pair label={t('mobile.customers.lifetime_spend')} value={money(n(profile.lifetime_spend))} />
      <Pair label={t('mobile.customers.loyalty_points')} value={String(profile.points_balance ?? 0)} />
      <Pair label={t('mobile.customers.sales')} value={String(profile.sales_count ?? 0)} />
    </Panel>
  );
}

type LinksProps = { id: string; name: string; priceList?: string | null; withTimeline: boolean; open: Open };

export function Links({ id, name, priceList, withTimeline, open }: LinksProps) {
  const { t } = useTranslation();
  const allowed = useMenuAllowed();
  return (
    <MenuGroup>
      <MenuRow
        first
        icon="tag-outline"
        tint="purple"
        title={t('mobile.prices.title')}
        subtitle={priceList ? t('mobile.prices.list_is', { name: priceList }) : t('mobile.prices.base')}
        onPress={() => open('/field/prices', { customer: id, name })}
      />
      {withTimeline && allowed('/archive/deposit') && (
        <MenuRow
          icon="history"
          tint="teal"
          title={t('mobile.arch3.tl.deposit_title')}
          onPress={() => open('/archive/deposit/[id]', { id, name })}
        />
      )}
    </MenuGroup>
  );
}
