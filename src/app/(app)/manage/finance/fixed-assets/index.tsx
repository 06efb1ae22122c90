import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { fmtDate, joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { ListRow, MenuGroup, MenuRow, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useKept } from '@/workspaces/assets/count/useKept';
import { type CountRow, fetchFaCounts } from '@/workspaces/assets/counts';
import { countPath, countResultText, countStatusText, FA } from '@/workspaces/assets/texts';

/** The counts of fixed assets, and where a new one begins. */
export default function CountsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'fixed_assets.manage'));
  const { data, error, refreshing, reload } = useKept('fa_counts', fetchFaCounts);
  return (
    <ListFrame
      items={data}
      keyOf={(count) => count.id}
      row={(count) => <Row count={count} onPress={() => router.navigate(countPath(count.id))} />}
      head={
        <>
          {manages && <AddButton label={t('fa.cnt.new')} to={`${FA}/new`} />}
          <MenuGroup>
            <MenuRow
              first
              icon="qrcode-scan"
              tint="purple"
              title={t('mobile.fa.find_by_qr')}
              subtitle={t('mobile.fa.find_hint')}
              lines={2}
              subLines={3}
              onPress={() => router.navigate(`${FA}/find`)}
            />
          </MenuGroup>
        </>
      }
      error={error}
      errorAbove
      empty={t('fa.cnt.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

const PROBLEMS = [
  ['missing', 'red'],
  ['other_location', 'orange'],
  ['unknown', 'red'],
] as const;

function Row({ count, onPress }: { count: CountRow; onPress: () => void }) {
  const { t } = useTranslation();
  const { doc_no, status, expected, found, other_location } = count;
  const tone = status === 'open' ? 'blue' : 'green';
  return (
    <ListRow
      icon="clipboard-check-outline"
      tint={tone}
      title={joined(count.location || t('fa.cnt.all_locations'), fmtDate(count.date))}
      subtitle={joined(doc_no, t('mobile.fa.progress', { expected, found: found - other_location }))}
      onPress={onPress}
    >
      <View style={kit.wrap}>
        <Pill tone={tone} label={countStatusText(status)} />
        {PROBLEMS.map(
          ([result, mark]) =>
            count[result] > 0 && (
              <Pill key={result} tone={mark} label={`${countResultText(result)} ${count[result]}`} />
            ),
        )}
      </View>
    </ListRow>
  );
}
