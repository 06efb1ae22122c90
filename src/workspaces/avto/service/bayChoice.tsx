import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { BayChips, type useBays } from './bayChips';

type Props = {
  bays: ReturnType<typeof useBays>;
  value: string | null;
  onChange: (bay: string | null) => void;
  mayClear?: boolean;
};

/** The bays to choose from, or why there are none. */
export function BayChoice({ bays, ...chips }: Props) {
  const { t } = useTranslation();
  if (!bays.data) return <PageState inline error={bays.error} onRetry={() => bays.reload()} />;
  if (bays.data.length === 0) return <Text style={kit.muted}>{t('svcA.no_bays')}</Text>;
  return <BayChips bays={bays.data} {...chips} />;
}
