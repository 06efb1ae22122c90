import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Bin } from '@/ui/bin';
import { ask, tell } from '@/ui/dialog';
import { fmtTime, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { ListFrame } from '@/ui/listFrame';
import { IconTile } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { nameOf } from '@/workspaces/pos/checkout/tender';
import {
  discardHeldSale,
  type HeldSale,
  RecallBlockedError,
  recallHeldSale,
  useHeldSales,
} from '@/workspaces/pos/heldSales';

export default function HeldSalesScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { list, loaded, load } = useHeldSales();
  useEffect(() => void load(), [load]);

  const recall = async (id: string) => {
    const title = t('mobile.pos2.held.title');
    try {
      const found = await recallHeldSale(id);
      if (!found) return;
      router.dismissTo('/pos/cart');
      if (found.dropped > 0) tell(title, t('mobile.pos2.held.dropped', { count: found.dropped }));
    } catch (e) {
      const blocked = e instanceof RecallBlockedError;
      tell(title, blocked ? t('mobile.pos2.held.recall_blocked') : (e as Error)?.message || String(e));
    }
  };
  const discard = async ({ id, temp_no: no }: HeldSale) => {
    const yes = await ask({
      title: t('mobile.pos2.held.discard_title', { no }),
      message: t('mobile.pos2.held.discard_body'),
      yes: t('mobile.pos2.held.discard'),
      danger: true,
    });
    if (yes) await discardHeldSale(id);
  };
  return (
    <ListFrame
      items={loaded ? list : null}
      keyOf={(held) => held.id}
      empty={t('mobile.pos2.held.empty')}
      row={(held) => (
        <View style={[kit.card, kit.row, { paddingHorizontal: 12 }]}>
          <View style={kit.fill}>
            <InnerRow
              first
              lead={<IconTile icon="pause" tint="orange" />}
              title={`${held.temp_no} · ${nameOf(held.customer) ?? t('mobile.pos2.walk_in')}`}
              sub={`${fmtTime(held.created_at)} · ${t('mobile.pos2.held.items', { count: held.lines.length })}`}
              value={money(held.total)}
              onPress={() => recall(held.id)}
            />
          </View>
          <Bin name={t('mobile.pos2.held.discard')} onPress={() => discard(held)} />
        </View>
      )}
    />
  );
}
