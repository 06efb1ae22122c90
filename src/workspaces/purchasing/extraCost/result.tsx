import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import type { Owed } from '../extraCosts';

/** Why the result can't be shown. Without it nothing can be saved, so it can be asked for again. */
export function PreviewError({ error, onRetry }: { error: string | null; onRetry: () => void }) {
  const { t } = useTranslation();
  if (!error) return null;
  return (
    <>
      <ErrorLine text={error} />
      <Button look="soft" icon="refresh" label={t('common.retry')} onPress={onRetry} />
    </>
  );
}

export const WhoIsOwed = ({ title, debts }: { title: string; debts: readonly Owed[] }) => (
  <View style={[kit.divided, { paddingTop: 8 }]}>
    <Text style={kit.strong}>{title}</Text>
    {debts.map(({ payee_id, payee_name, amount }) => (
      <Pair key={payee_id} label={payee_name ?? '—'} value={money(amount)} />
    ))}
  </View>
);
