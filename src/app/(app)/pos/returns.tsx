import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { SearchBox } from '@/ui/form';
import { fmtTime, joined, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { ListRow, SectionLabel } from '@/ui/rows';
import { ScanField } from '@/ui/scan';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { findSaleByReceipt, recentSalesToday } from '@/workspaces/pos/till';

const failure = (e: unknown) => errorText(e, { none: 'mobile.pos2.offline_error' });

export default function ReturnLookup() {
  const { t } = useTranslation();
  const router = useRouter();
  const cashier = useAuthStore((s) => s.claims?.sub);
  const {
    data: recent,
    error: unread,
    reload,
  } = useFresh(() => recentSalesToday(cashier), {
    question: cashier,
    focus: false,
    errorText: failure,
  });
  const [query, setQuery] = useState('');
  const [scanning, setScanning] = useState(false);
  const { busy, error, setError, run } = useAction(failure);

  const open = (id: string) => router.navigate({ pathname: '/pos/return/[id]', params: { id } });
  const find = async (text: string) => {
    const q = text.trim();
    if (!q) return;
    let missing = false;
    await run('find', async () => {
      const sale = await findSaleByReceipt(q);
      missing = sale === null;
      if (!sale) return;
      setScanning(false);
      open(sale.id);
    });
    if (missing) setError(t('mobile.pos2.returns.not_found', { q }));
  };
  return (
    <PageScroll>
      <View style={s.search}>
        <View style={kit.fill}>
          <SearchBox
            placeholder={t('mobile.pos2.returns.search_placeholder')}
            selectTextOnFocus // a scanner types the next receipt into it
            value={query}
            onChangeText={setQuery}
            onSubmitEditing={() => find(query)}
          />
        </View>
        <Tap
          name={t('mobile.pos2.returns.scan')}
          on={scanning}
          onPress={() => setScanning(!scanning)}
          style={[s.scan, scanning && s.on]}
        >
          <Icon name="barcode-scan" size={24} color={scanning ? colors.primaryText : colors.primary} />
        </Tap>
      </View>
      <Button
        size="l"
        label={t('mobile.pos2.returns.find')}
        busy={busy !== null}
        disabled={query.trim() === ''}
        onPress={() => find(query)}
      />
      {scanning && <ScanField onScan={find} defaultMode="camera" continuous />}
      {error && <ErrorLine text={error} />}
      <SectionLabel>{t('mobile.pos2.returns.recent')}</SectionLabel>
      {!recent && <PageState inline error={unread} onRetry={() => reload()} />}
      {recent?.length === 0 && <Text style={kit.muted}>{t('mobile.pos2.returns.recent_empty')}</Text>}
      {recent?.map((sale) => (
        <ListRow
          key={sale.id}
          icon="receipt-text-outline"
          title={sale.doc_no || sale.id.slice(0, 8)}
          subtitle={joined(fmtTime(sale.server_ts), sale.customer_name || t('mobile.pos2.walk_in'))}
          value={money(sale.grand_total)}
          onPress={() => open(sale.id)}
        />
      ))}
    </PageScroll>
  );
}

const s = StyleSheet.create({
  search: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  scan: {
    width: 44,
    height: 44,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: colors.border,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.surface,
  },
  on: { borderColor: colors.primary, backgroundColor: colors.primary },
});
