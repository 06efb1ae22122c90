import { useRouter } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import type { IconName } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { type FixedAsset, labelsPath } from '../assets';
import { useFaDownload } from '../kit';
import { FA, webOrigin } from '../texts';
import { actionsOn, type CardAction } from './rules';

const ACTIONS: Record<CardAction, { label: ParseKeys; icon?: IconName; to?: string }> = {
  commission: { label: 'mobile.fa3.commission', to: 'act/commission' },
  label: { label: 'mobile.fa3.qr_label', icon: 'qrcode' },
  edit: { label: 'mobile.fa3.edit', to: 'asset-form' },
  transfer: { label: 'mobile.fa3.transfer', to: 'act/transfer' },
  modernise: { label: 'mobile.fa3.modernise', to: 'act/modernise' },
  pause: { label: 'mobile.fa3.pause', icon: 'pause', to: 'act/pause' },
  resume: { label: 'mobile.fa3.resume', icon: 'play', to: 'act/pause' },
  split: { label: 'mobile.fa3.split.title', to: 'act/split' },
  'ic-transfer': { label: 'mobile.fa3.ic.short', to: 'act/ic-transfer' },
  revalue: { label: 'mobile.fa3.reval.short', to: 'act/revalue' },
  dispose: { label: 'mobile.fa3.dispose', to: 'act/dispose' },
};

/** What this user can do with the asset. */
export function Actions({ asset }: { asset: FixedAsset }) {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'fixed_assets.manage'));
  const runs = useAuthStore(({ claims }) => hasPerm(claims, 'fixed_assets.run'));
  const { busy, download } = useFaDownload();
  return (
    <View style={kit.wrap}>
      {actionsOn(asset, { manages, runs }).map((action) => {
        const { label, icon, to } = ACTIONS[action];
        return (
          <Button
            key={action}
            size="s"
            look={action === 'commission' ? 'fill' : action === 'dispose' ? 'line' : 'soft'}
            tone={action === 'dispose' ? 'red' : 'purple'}
            icon={icon}
            label={t(label)}
            leads={!!to}
            busy={!to && busy !== null}
            onPress={() =>
              to
                ? router.navigate(`${FA}/${to}?id=${encodeURIComponent(asset.id)}`)
                : download(labelsPath([asset.id], webOrigin()), `${asset.asset_no}.pdf`)
            }
          />
        );
      })}
    </View>
  );
}
