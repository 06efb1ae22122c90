import { type Href, useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChoiceRow } from '@/ui/choiceRow';
import { PageScroll } from '@/ui/pageScroll';
import { kit } from '@/ui/styles';
import { useParams } from '@/ui/useParams';
import { CustomerGate } from '@/workspaces/field/gates';
import { fetchDepositReturnMode } from '@/workspaces/field/requests';
import { canReturnByItem } from '@/workspaces/field/returnRight';
import { usePosSettings } from '@/workspaces/pos/settings';

/** The ways in which goods come back from a customer. */
function ReturnKind() {
  const { t } = useTranslation();
  const router = useRouter();
  const { customer = '', name = '' } = useParams<{ customer?: string; name?: string }>();
  const claims = useAuthStore((s) => s.claims);
  const settings = usePosSettings();
  const [approval, setApproval] = useState(true);
  useEffect(() => {
    fetchDepositReturnMode().then(setApproval);
  }, []);
  const go = (path: string, params: object) => router.replace({ pathname: path, params } as unknown as Href);
  const now = { badge: t('mobile.field.recorded_now'), badgeTone: 'green' } as const;
  return (
    <PageScroll>
      {canReturnByItem(claims, settings) && (
        <ChoiceRow
          icon="undo-variant"
          tint="green"
          label={t('retl.nav')}
          sub={t('retl.kind_sub')}
          {...now}
          onPress={() => go('/field/qaytarma', { customer, name })}
        />
      )}
      {hasPerm(claims, 'consignment.manage') && (
        <ChoiceRow
          icon="package-variant"
          tint="purple"
          label={t('mobile.field.ret_deposit')}
          sub={t(approval ? 'mobile.field.ret_deposit_sub' : 'mobile.field.ret_deposit_sub_direct')}
          {...(approval ? { badge: t('mobile.field.goes_approval'), badgeTone: 'orange' } : now)}
          onPress={() => go('/field/deposit-return', { customer })}
        />
      )}
      {hasPerm(claims, 'ar.write') && (
        <ChoiceRow
          icon="receipt-text-outline"
          tint="orange"
          label={t('mobile.field.ret_kind_sold')}
          sub={t('mobile.field.ret_sold_sub')}
          {...now}
          onPress={() => go('/field/return', { customer })}
        />
      )}
      <Text style={kit.muted}>{t('mobile.field.ret_visit_note')}</Text>
    </PageScroll>
  );
}

export default function ReturnKindRoute() {
  return (
    <CustomerGate>
      <ReturnKind />
    </CustomerGate>
  );
}
