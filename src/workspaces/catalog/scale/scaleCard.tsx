import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { StockLocation } from '@/core/company/places';
import { shareExcel } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { tell } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { fmtDateTime, NONE } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { connectionText, type Scale, type ScaleGroup, scaleExportPath, scheduleText } from '../scales';

type CardProps = { scale: Scale; places: readonly StockLocation[]; groups: readonly ScaleGroup[] };

/** A scale for those who may not change it. */
export function ScaleCard({ scale, places, groups }: CardProps) {
  const { t } = useTranslation();
  const group = groups.find((one) => one.id === scale.scale_group_id)?.name ?? NONE;
  const lines = [
    [t('mobile.inv2.sc.location'), places.find((place) => place.id === scale.location_id)?.name],
    [t('mobile.inv2.sc.brand'), [scale.brand, scale.model].filter(Boolean).join(' ')],
    [t('mobile.inv2.sc.connection'), connectionText(scale)],
    [t('mobile.inv2.sc.group'), scale.scale_group_id ? group : t('mobile.inv2.sc.no_group')],
    [t('mobile.inv2.sc.schedule'), scheduleText(scale.sync_schedule)],
    [t('mobile.inv2.sc.last_sync_label'), fmtDateTime(scale.last_sync_at)],
    [t('mobile.inv2.sc.status'), t(scale.active ? 'mobile.inv2.sc.active' : 'mobile.mgmt.status_inactive')],
  ] as const;
  return (
    <FormSection icon="scale" title={scale.name}>
      <View>
        {lines.map(([label, value]) => (
          <Pair key={label} label={label} value={value} none="—" />
        ))}
      </View>
    </FormSection>
  );
}

type ActionsProps = { scale: Scale; onExported: () => void };

/** What can be done with a scale that is there already. */
export function ScaleActions({ scale, onExported }: ActionsProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const exports = useAuthStore((session) => hasPerm(session.claims, 'scale.export'));
  const [exporting, setExporting] = useState(false);
  const exportPlus = async () => {
    setExporting(true);
    const name = `plu-${scale.name.replace(/[^\w-]+/g, '-')}`;
    const message = await shareExcel(scaleExportPath(scale.id), name).then(
      () => {
        onExported();
        return t('mobile.inv2.sc.exported_and_synced');
      },
      () => t('mobile.inv2.sc.export_failed'),
    );
    tell(t('mobile.inv2.sc.export_plus'), message);
    setExporting(false);
  };
  return (
    <MenuGroup>
      {exports && (
        <MenuRow
          first
          icon="microsoft-excel"
          tint="green"
          title={t(exporting ? 'mobile.inv2.sc.exporting' : 'mobile.inv2.sc.export_plus')}
          subtitle={t('mobile.inv2.sc.export_plus_desc')}
          onPress={exportPlus}
        />
      )}
      <MenuRow
        first={!exports}
        icon="history"
        tint="orange"
        title={t('mobile.inv2.sc.history')}
        subtitle={t('mobile.inv2.sc.history_scale_desc')}
        onPress={() =>
          router.navigate({ pathname: '/manage/inventory/scales/sync-history', params: { scale_id: scale.id } })
        }
      />
    </MenuGroup>
  );
}
