import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { within } from '@/core/timeLimit';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Icon } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { TextSheet } from '@/ui/textSheet';
import { colors } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import { useWork } from '@/ui/working';
import { taxErr } from './errors';
import { lockFiling, unlockFiling } from './filings';

const LOOK = 8_000; // a report that takes longer can be locked all the same

type Props = {
  tax: string;
  period: string;
  /** The filing or report as it was loaded. After a lock the buttons wait for a new one. */
  report: { locked: boolean };
  reload: () => unknown;
  /** Whether the report's figures are still as they show: what a colleague has changed is seen before it is locked. */
  still?: () => Promise<boolean>;
  /** False where the lock needs no question. */
  asks?: boolean;
  /** What a banner tells while it is locked, in place of a line. */
  told?: string;
};

/** Whether the tax of a period is locked, and the button that changes it for those who may. */
export function TaxLock({ tax, period, report, reload, still, asks = true, told }: Props) {
  const { t } = useTranslation();
  const claims = useAuthStore((session) => session.claims);
  const [open, setOpen] = useState(false);
  const begin = useWork();
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.acc3.ui.error'),
    errorText: taxErr,
    row: report,
    still:
      still && (async (_, action) => action !== 'lock' || (await within(LOOK, still()).catch(() => null)) !== false),
  });
  /** Meanwhile the screen stays with its period: a failure would seem to be another one's. */
  const change = (name: string, work: () => Promise<unknown>) => {
    const end = begin();
    return act(name, work, () => setOpen(false)).finally(end);
  };
  const lock = async () => {
    const question = { title: t('tax.lock'), message: t('tax.lock_hint'), yes: t('tax.lock') };
    if (!asks || (await ask(question))) await change('lock', () => lockFiling({ tax, period }));
  };
  const unlock = (reason: string) => change('unlock', () => unlockFiling({ tax, period, reason }));

  if (!report.locked) {
    if (!hasPerm(claims, 'finance.tax_reports.lock')) return null;
    return (
      <Button
        size="s"
        look="soft"
        tone="grey"
        icon="lock-outline"
        label={t('tax.lock')}
        busy={busy !== null}
        onPress={lock}
      />
    );
  }
  const way = hasPerm(claims, 'finance.tax_reports.unlock') ? (
    <Button
      size="s"
      look={told ? 'line' : 'soft'}
      tone="orange"
      icon="lock-open-variant-outline"
      label={t('tax.unlock')}
      busy={busy !== null}
      onPress={() => setOpen(true)}
    />
  ) : (
    <Text style={kit.muted}>{t('tax.unlock_chief_only')}</Text>
  );
  return (
    <>
      {told ? (
        <Notice tone="orange" icon="lock" text={told}>
          {way}
        </Notice>
      ) : (
        <>
          <View style={kit.row}>
            <Icon name="lock" size={18} color={colors.textMuted} />
            <Text style={[kit.text, kit.fill]}>{t('tax.locked')}</Text>
          </View>
          {way}
        </>
      )}
      <TextSheet
        visible={open}
        title={t('tax.unlock')}
        label={t('tax.unlock_reason')}
        confirm={t('tax.unlock')}
        min={3}
        busy={busy !== null}
        onSubmit={unlock}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
