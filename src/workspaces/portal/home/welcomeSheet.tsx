import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { type PortalSummary, usePortalStore } from '@/core/portal';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { toLocalDateTime } from '@/ui/days';
import { Figure, Figures } from '@/ui/figure';
import { money } from '@/ui/format';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { owes, salesLabel } from './figures';
import { SoldTable } from './soldTable';

/** Once after each sign-in: how things stand, and what was sold since the last one. */
export function WelcomeSheet({ summary }: { summary: PortalSummary | null }) {
  const { t } = useTranslation();
  const pending = usePortalStore((s) => s.welcomePending);
  const close = usePortalStore((s) => s.dismissWelcome);
  return (
    <BottomSheet
      visible={pending && summary !== null}
      title={t('portal.welcome_title')}
      onClose={close}
      foot={<Button label={t('portal.close')} size="l" onPress={close} />}
    >
      <Figures across={3}>
        <Figure label={t('portal.card_deposit')} value={money(summary?.deposit.value)} size={16} />
        <Figure label={salesLabel(summary)} value={money(summary?.month.sales)} size={16} />
        <Figure
          label={t('portal.card_debt')}
          value={money(summary?.debt)}
          size={16}
          color={owes(summary) ? colors.danger : undefined}
        />
      </Figures>
      <SectionLabel>{t('portal.sold_since_login')}</SectionLabel>
      <SoldTable rows={summary?.sold_since_last_login} />
      {summary?.prev_login_at && (
        <Text style={kit.muted}>
          {`${t('portal.prev_login')}: ${toLocalDateTime(summary.prev_login_at).replace('T', ' ')}`}
        </Text>
      )}
    </BottomSheet>
  );
}
