import { useRouter } from 'expo-router';
import { useDeferredValue, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareDownload } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { tell } from '@/ui/dialog';
import { SearchBox } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { HeaderPill } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { PickerSheet } from '@/ui/picker';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT, type Tone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useSearcher } from '@/ui/useSearcher';
import { countPlus, offeredFormats } from '@/workspaces/catalog/scale/drafts';
import { fetchEnabledPluFormats, fetchPluItems, type PluItem, pluExportPath } from '@/workspaces/catalog/scales';

const TONES: Partial<Record<string, Tone>> = { synced: 'green', pending: 'orange', failed: 'red' };

export default function PluScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore((session) => hasPerm(session.claims, 'scale.manage'));
  const { data, error, refreshing, reload } = useFresh(fetchPluItems);
  const { data: enabled } = useFresh(fetchEnabledPluFormats, { focus: false });
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query); // what is typed shows first
  const [open, setOpen] = useState(false);
  const running = useRef(false);
  const [exporting, setExporting] = useState(false);
  const label = t(exporting ? 'mobile.inv2.sc.exporting' : 'mobile.inv2.sc.plu_export');
  useHeader({
    headerRight: () => <HeaderPill icon="download" label={label} onPress={() => setOpen(true)} />,
  });

  const formats = offeredFormats(enabled ?? []);
  const exportAs = async (id: string | null) => {
    setOpen(false);
    const format = formats.find((one) => one.id === id);
    if (!format || running.current) return;
    running.current = true;
    setExporting(true);
    await new Promise((resolve) => setTimeout(resolve, 400)); // the share sheet opens when this one has slid away
    await shareDownload(pluExportPath(format.id), format.filename, format.mime).then(
      () => reload(), // the server counts them as sent
      () => tell(t('mobile.inv2.sc.plu_export'), t('mobile.inv2.sc.plu_export_failed')),
    );
    running.current = false;
    setExporting(false);
  };

  const find = useSearcher(data, (i) => [i.name_az, i.plu_code, i.scale_label_name, i.scale_department]);
  const shown = data && find(shownQuery);
  const { ready, pending } = countPlus(data ?? []);
  const details = (item: PluItem) =>
    joined(
      item.plu_code && `PLU ${item.plu_code}`,
      item.scale_product_code && t('mobile.inv2.sc.code_n', { code: item.scale_product_code }),
      item.scale_label_name ?? t('mobile.inv2.sc.uses_product_name'),
      item.scale_department,
      !item.active_for_scale && t('mobile.inv2.sc.not_on_scale'),
    );
  const badgeOf = ({ scale_sync_status: status }: PluItem) => {
    const tone = TONES[status ?? ''];
    return status && tone ? { label: codeText('mobile.inv2.sc.plu_status_', status), tone } : null;
  };
  return (
    <>
      <ListFrame
        items={shown}
        keyOf={(item) => item.product_id}
        row={(item) => (
          <ListRow
            icon="barcode"
            tint="blue"
            title={item.name_az}
            subtitle={details(item)}
            subLines={4}
            value={`${money(item.sale_price)}/${t('mobile.inv2.sc.kg')}`}
            badge={badgeOf(item)}
            onPress={
              manages
                ? () =>
                    router.navigate({
                      pathname: '/manage/inventory/scales/plu-edit',
                      params: { id: item.product_id },
                    })
                : undefined
            }
          />
        )}
        error={shown?.length ? null : error}
        empty={t('mobile.inv2.sc.plu_empty')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
        head={
          <>
            {data && <Text style={kit.text}>{t('mobile.inv2.sc.plu_active_count', { count: ready })}</Text>}
            {pending > 0 && (
              <Text style={[kit.strong, { color: TINT.orange.fg }]}>
                {t('mobile.inv2.sc.plu_pending_count', { count: pending })}
              </Text>
            )}
            <SearchBox inset placeholder={t('mobile.inv2.sc.plu_search')} value={query} onChangeText={setQuery} />
          </>
        }
      />
      <PickerSheet
        visible={open}
        title={t('mobile.inv2.sc.plu_export')}
        options={formats.map(({ id }) => ({
          id,
          label: codeText('mobile.inv2.sc.format_', id),
          icon: 'file-delimited-outline',
        }))}
        onSelect={exportAs}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
