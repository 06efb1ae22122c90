import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { SearchBox } from '@/ui/form';
import { joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton, FilterChips } from '@/ui/listKit';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useSearcher } from '@/ui/useSearcher';
import { accountName, type ChartAccount, depthsOf, fetchChart, searchTexts } from '@/workspaces/accounting/accounts';

const VIEWS = ['tree', 'flat'] as const;
const PATH = '/manage/finance/accounting/accounts/[id]';

export default function ChartOfAccounts() {
  const { t } = useTranslation();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post'));
  const [query, setQuery] = useState('');
  const [view, setView] = useState<(typeof VIEWS)[number]>('tree');
  const { data, error, refreshing, reload } = useFresh(fetchChart);
  const find = useSearcher(data, searchTexts);
  const depths = view === 'tree' && !query ? depthsOf(data ?? []) : null;
  return (
    <ListFrame
      items={data && find(query)}
      keyOf={({ id }) => id}
      row={(account) => <AccountRow account={account} depth={depths?.get(account.id) ?? 0} />}
      gap={6}
      head={
        <>
          {writes && (
            <AddButton label={t('mobile.acc3.acc.add_account')} to={{ pathname: PATH, params: { id: 'new' } }} />
          )}
          <SearchBox
            placeholder={t('mobile.acc3.gl.search_account')}
            value={query}
            onChangeText={setQuery}
            clear={t('mobile.inv2.clear')}
          />
          <FilterChips
            options={VIEWS.map((key) => ({ key, label: t(`mobile.acc3.ui.view_${key}`) }))}
            value={view}
            onChange={setView}
          />
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.fin2.gl.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function AccountRow({ account, depth }: { account: ChartAccount; depth: number }) {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const { id, code, type, is_group, manual_posting, blocked, active, dimensions } = account;
  const ink = !active && styles.off;
  const slots = dimensions?.map((slot) => slot.dimension_name).join(', ');
  return (
    <Tap
      onPress={() => router.navigate({ pathname: PATH, params: { id } })}
      style={[kit.card, styles.row, { marginLeft: 12 * Math.min(depth, 4) }, is_group && styles.group]}
    >
      <Text style={[kit.strong, styles.code, ink]}>{code}</Text>
      <View style={kit.fill}>
        <Text style={[is_group ? kit.strong : kit.text, ink]} numberOfLines={2}>
          {accountName(account, i18n.language)}
        </Text>
        <Text style={kit.muted}>{joined(codeText('mobile.acc3.acc.type_', type), slots)}</Text>
        <View style={styles.badges}>
          {manual_posting === false && <Pill label={t('mobile.acc3.gl.control_badge')} tone="orange" />}
          {blocked && <Pill label={t('mobile.acc3.gl.blocked_badge')} tone="red" />}
          {!active && <Pill label={t('mobile.acc3.acc.inactive_badge')} tone="grey" />}
        </View>
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10, paddingHorizontal: 12, paddingVertical: 9 },
  group: { backgroundColor: colors.well },
  code: { minWidth: 48, lineHeight: 21 },
  off: { color: colors.textMuted },
  badges: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 6 },
});
