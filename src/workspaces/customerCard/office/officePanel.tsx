import { useRouter } from 'expo-router';
import { type ComponentProps, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask, tell } from '@/ui/dialog';
import { joined, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { fetchBranchesSetting, setCustomerArchived } from '@/workspaces/customers/customers';
import { custErr } from '@/workspaces/customers/errors';
import type { CustomerProfile } from '@/workspaces/customers/records';
import { AllocateSheet } from './allocateSheet';
import { BusinessBranches } from './businessBranches';
import { TakeAdvanceSheet } from './takeAdvanceSheet';

export function ArchivedBanner({ profile }: { profile: CustomerProfile }) {
  const { t } = useTranslation();
  if (profile.status !== 'archived') return null;
  return <Notice tone="orange" icon="archive-outline" text={t('mobile.cust3.br.archived_hint')} />;
}

/** Who stands behind the customer: its business, the one who receives the goods, the owner. */
function Place({ profile }: { profile: CustomerProfile }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { parent_customer_id: business, branch_count: branches } = profile;
  const receiver = joined(profile.receiver_name, profile.receiver_phone);
  const owner = joined(profile.owner_name, profile.owner_phone);
  if (!business && !profile.branch_type_name && !receiver && !owner && !branches) return null;
  return (
    <Panel gap={2}>
      {business && (
        <Pair
          label={t('mobile.cust3.br.business_of')}
          value={profile.parent_customer_name}
          none="—"
          bold="value"
          color={colors.primary}
          onPress={() => router.navigate({ pathname: '/manage/customers/[id]', params: { id: business } })}
        />
      )}
      <Pair label={t('mobile.cust3.br.type')} value={profile.branch_type_name} none="hide" />
      <Pair label={t('mobile.cust3.br.receiver')} value={receiver} none="hide" />
      <Pair label={t('mobile.cust3.br.owner')} value={owner} none="hide" />
      {!!branches && <Text style={kit.text}>{t('mobile.cust3.br.is_business', { count: branches })}</Text>}
    </Panel>
  );
}

type MenuItem = Pick<ComponentProps<typeof MenuRow>, 'icon' | 'tint' | 'title' | 'subtitle'> & { onPress: Press };
type Props = { profile: CustomerProfile; onChanged: () => unknown };

/** What the office does with a customer, on the card that it shares with the agents. */
export function OfficeCustomerPanel({ profile, onChanged }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const { data: withBranches } = useFresh(fetchBranchesSetting, { focus: false });
  const [sheet, setSheet] = useState<'take' | 'allocate' | null>(null);

  const { id, active_branch_count: activeBranches } = profile;
  const name = profile.name || profile.phone || '';
  const { busy, act } = useRowAction(onChanged, {
    title: name,
    errorText: (e) => custErr(e, 'mobile.cust3.br.err'),
    row: profile,
  });
  const advance = numberOf(profile.financial_summary.unallocated_advance);
  const receives = hasPerm(claims, 'ar.write');
  const writes = hasPerm(claims, 'customers.write');
  const archived = profile.status === 'archived';

  const change = (action: 'archive' | 'activate') => act(action, () => setCustomerArchived(id, action));
  const archive = async () => {
    if (activeBranches) return tell(name, t('mobile.cust3.br.err.business_has_active_branches'));
    const [title, message] = [t('mobile.cust3.br.archive'), t('mobile.cust3.br.archive_q')];
    if (await ask({ title, message, yes: title, danger: true })) await change('archive');
  };
  const saved = (text: string) => {
    setSheet(null);
    tell(text);
    onChanged();
  };

  const rows: (MenuItem & { may: boolean })[] = [
    {
      may: receives,
      icon: 'cash-plus',
      tint: 'green',
      title: t('mobile.cust3.adv.take'),
      onPress: () => setSheet('take'),
    },
    {
      may: receives && advance > 0,
      icon: 'call-split',
      tint: 'teal',
      title: t('mobile.cust3.adv.allocate'),
      subtitle: t('mobile.cust3.adv.unallocated', { v: money(advance) }),
      onPress: () => setSheet('allocate'),
    },
    {
      may: hasPerm(claims, 'customers.opening_advance'),
      icon: 'cash-refund',
      tint: 'blue',
      title: t('mobile.cust3.oa.button'),
      onPress: () => router.navigate({ pathname: '/manage/customers/opening-advances/new', params: { customer: id } }),
    },
    {
      may: receives && withBranches === true,
      icon: 'file-clock-outline',
      tint: 'orange',
      title: t('mobile.cust3.od.title'),
      onPress: () => router.navigate({ pathname: '/manage/customers/opening-debt/[id]', params: { id } }),
    },
    {
      may: writes && archived,
      icon: 'archive-arrow-up-outline',
      tint: 'green',
      title: t('mobile.cust3.br.activate'),
      onPress: () => change('activate'),
    },
    {
      may: writes && !archived && withBranches === true,
      icon: 'archive-outline',
      tint: 'red',
      title: t('mobile.cust3.br.archive'),
      onPress: archive,
    },
  ];
  const shown = rows.filter((row) => row.may);
  const isBusiness = !profile.parent_customer_id && (profile.is_business || !!profile.branch_count);
  return (
    <>
      <Place profile={profile} />
      {shown.length > 0 && (
        <MenuGroup>
          {shown.map(({ may, onPress, ...row }, i) => (
            <MenuRow key={row.icon} {...row} first={i === 0} disabled={busy !== null} onPress={onPress} />
          ))}
        </MenuGroup>
      )}
      {withBranches && isBusiness && <BusinessBranches businessId={id} />}
      <TakeAdvanceSheet
        visible={sheet === 'take'}
        customerId={id}
        customerName={name}
        onClose={() => setSheet(null)}
        onSaved={() => saved(t('mobile.cust3.adv.taken'))}
        onUnsure={onChanged}
      />
      <AllocateSheet
        visible={sheet === 'allocate'}
        customerId={id}
        onClose={() => setSheet(null)}
        onSaved={() => saved(t('mobile.cust3.adv.allocated'))}
      />
    </>
  );
}
