import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Field, ToggleRow } from '@/ui/form';
import { money, unbroken } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { depositAfter } from './lines';

/** Who lets the goods go past the limit says why. */
export type Override = { on: boolean; reason: string };

type Props = {
  deposit: ReturnType<typeof depositAfter>;
  debt: number | null;
  override: Override;
  onOverride: (override: Override) => void;
  locked: boolean;
};

/** What the shop holds with the new goods, and its limit. */
export function LimitCard({ deposit, debt, override, onOverride, locked }: Props) {
  const { t } = useTranslation();
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'consignment.limit.override'));
  const { now, after, limit, exceeds, over } = deposit;
  return (
    <Panel title={t('mobile.dist4.form.in_this')}>
      <Pair label={t('mobile.dist4.form.now_at')} value={money(now)} />
      <Pair
        label={t('mobile.dist4.form.deposit_limit')}
        value={limit === null ? t('mobile.dist4.form.no_limit') : money(limit)}
      />
      <Pair
        label={t('mobile.dist4.form.after')}
        value={money(after)}
        bold="both"
        color={exceeds ? colors.danger : colors.greenDeep}
      />
      {debt !== null && <Pair label={t('mobile.dist4.form.debt')} value={money(debt)} />}
      {over && (
        <Notice
          tone="orange"
          icon="alert-outline"
          text={unbroken(
            t('mobile.dist4.form.limit_over_now', {
              current: money(now),
              after: money(after),
              limit: money(limit),
            }),
          )}
        />
      )}
      {over && !may && <Text style={kit.muted}>{t('mobile.dist4.form.no_override')}</Text>}
      {over && may && (
        <ToggleRow
          title={t('mobile.dist4.form.override')}
          value={override.on}
          onChange={(on) => onOverride({ ...override, on })}
          disabled={locked}
        />
      )}
      {over && may && override.on && (
        <Field
          placeholder={t('mobile.dist4.form.override_reason')}
          accessibilityLabel={t('mobile.dist4.form.override_reason')}
          maxLength={500}
          multiline
          value={override.reason}
          onChangeText={(reason) => onOverride({ ...override, reason })}
          fault={override.reason.trim() ? null : ''}
          editable={!locked}
        />
      )}
    </Panel>
  );
}
