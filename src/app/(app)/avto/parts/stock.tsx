import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ListFrame } from '@/ui/listFrame';
import { kit } from '@/ui/styles';
import { useRecord } from '@/ui/useRecord';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { avtoErr } from '@/workspaces/avto/errors';
import { PartRow } from '@/workspaces/avto/part/partRow';
import { binsOf, inBins, NO_BIN } from '@/workspaces/avto/part/rows';
import { searchParts } from '@/workspaces/avto/parts';
import { useBasketCount } from '@/workspaces/avto/partsBasket';
import { createCount } from '@/workspaces/inventory/counts';

/** The parts by the bins in which they lie, and the way to count them. */
export default function PartsStock() {
  const { t } = useTranslation();
  const router = useRouter();
  const adjusts = useAuthStore((s) => hasPerm(s.claims, 'stock.adjust'));
  const counts = useMenuAllowed()('/manage/inventory/count');
  const basket = useBasketCount();
  const [chosen, setBin] = useState<string | null>(null);
  const record = useRecord(() => searchParts({ with_analogues: false }), { errorText: avtoErr });
  const rows = record.data?.rows ?? [];
  const bins = binsOf(rows);
  const bin = chosen !== null && bins.includes(chosen) ? chosen : null; // its last part may have moved
  const zone = bin === NO_BIN ? null : bin;
  const start = async () => {
    const place = record.data?.location_id;
    if (!place) return record.refuse(t('avto.err_no_location'));
    await record.act(
      'count',
      () => createCount(place, { zone: zone ?? undefined, note: 'Avto · hissələr' }),
      ({ id }) => router.navigate(`/manage/inventory/count/${encodeURIComponent(id)}`),
    );
  };
  return (
    <ListFrame
      items={record.data && inBins(rows, bin)}
      keyOf={(part) => part.id}
      row={(part) => <PartRow part={part} />}
      error={record.refusal ?? record.error}
      errorAbove
      empty={t('partsA.no_parts')}
      refreshing={record.refreshing}
      onRefresh={() => record.reload(true)}
      head={
        <>
          <AvtoTabs active="p_stock" basket={basket} />
          {bins.length > 0 && (
            <ChipSet
              scroll
              look="tint"
              options={[null, ...bins]}
              value={bin}
              onChange={setBin}
              labelOf={(one) =>
                one === null
                  ? t('mobile.avto.f_all')
                  : one === NO_BIN
                    ? t('mobile.avto.no_bin')
                    : `${t('partsA.bin')} ${one}`
              }
            />
          )}
          {!adjusts && <Text style={kit.muted}>{t('mobile.avto.count_no_perm')}</Text>}
          {adjusts && counts && (
            <Button
              icon="clipboard-check-outline"
              label={zone ? t('mobile.avto.count_bin', { bin: zone }) : t('mobile.avto.count_all')}
              busy={record.busy === 'count'}
              onPress={start}
            />
          )}
        </>
      }
    />
  );
}
