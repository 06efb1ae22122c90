import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { addressOf, currentPosition } from '@/core/position';
import { i18n } from '@/i18n/i18n';
import { BottomSheet } from '@/ui/bottomSheet';
import { tell } from '@/ui/dialog';
import { FitText } from '@/ui/fitText';
import { Icon, type IconName } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { IconTile } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { custErr } from '@/workspaces/customers/errors';
import { saveCustomerLocation } from '@/workspaces/customers/summary';
import type { Open } from '@/workspaces/customers/useOpen';
import type { DepositRow } from '@/workspaces/distribution/settlements';
import { type Rights, returnScreen } from './rules';

type ActionProps = { icon: IconName; label: string; filled?: boolean; onPress: Press };

function Action({ icon, label, filled, onPress }: ActionProps) {
  const ink = filled ? colors.primaryText : colors.primary;
  const Label = label.includes(' ') ? Text : FitText; // a single word gets smaller before it breaks
  return (
    <Tap name={label} onPress={onPress} style={[s.action, filled && s.filled]}>
      <Icon name={icon} size={26} color={ink} />
      <Label style={[s.label, filled && { color: ink }]} numberOfLines={2}>
        {label}
      </Label>
    </Tap>
  );
}

type Customer = { id: string; name: string; open: Open; rights: Rights };
type ActionsProps = Customer & { stores: readonly DepositRow[] | null; hasDeposit: boolean };

/** What the user does at this customer's. */
export function Actions({ id, name, open, rights, stores, hasDeposit }: ActionsProps) {
  const { t } = useTranslation();
  const back = returnScreen(rights, hasDeposit);
  const settle = () =>
    stores?.length === 1
      ? open('/field/settle', { store: stores[0].store_id })
      : open('/field/new', { customer: id, action: 'settle' });
  const settles = rights.settle && !!stores?.length;
  if (!rights.order && !rights.pay && !settles && !back) return null;
  return (
    <View style={s.actions}>
      {rights.order && (
        <Action
          filled
          icon="cart-outline"
          label={t('mobile.field.kind_order')}
          onPress={() => open('/field/order', { customer: id, name })}
        />
      )}
      {rights.pay && (
        <Action icon="cash" label={t('mobile.field.act_pay')} onPress={() => open('/field/pay', { customer: id })} />
      )}
      {settles && <Action icon="clipboard-check-outline" label={t('mobile.dist.settlement')} onPress={settle} />}
      {back && (
        <Action
          icon="undo-variant"
          label={t('mobile.field.kind_return')}
          onPress={() => open(back, back === '/field/return' ? { customer: id } : { customer: id, name })}
        />
      )}
    </View>
  );
}

type SheetProps = Customer & { visible: boolean; locating: boolean; onClose: () => void; onLocate: () => void };

/** What is done less often. */
export function ActionSheet({ id, name, open, rights, visible, locating, onClose, onLocate }: SheetProps) {
  const { t } = useTranslation();
  const named = { customer: id, name };
  const entries: [shown: boolean, icon: IconName, label: string, act: () => void][] = [
    [rights.edit, 'pencil-outline', t('mobile.customers_form.edit'), () => open('/manage/customers/edit/[id]', { id })],
    [rights.locate, 'crosshairs-gps', t(locating ? 'mobile.field.capturing' : 'mobile.field.use_current'), onLocate],
    [rights.locate, 'map-marker-plus-outline', t('mobile.field.drop_pin'), () => open('/field/pin', { customer: id })],
    [rights.sellFromVan, 'truck-outline', t('mobile.field.van_sale'), () => open('/field/van-sale', named)],
    [rights.seeOrders, 'clipboard-list-outline', t('mobile.field.cust_orders'), () => open('/field/orders', named)],
    [true, 'tag-outline', t('mobile.prices.title'), () => open('/field/prices', named)],
  ];
  return (
    <BottomSheet visible={visible} title={name} onClose={onClose}>
      <View>
        {entries
          .filter(([may]) => may)
          .map(([, icon, label, act], i) => (
            <InnerRow
              key={icon}
              first={i === 0}
              lead={<IconTile icon={icon} tint="purple" size={34} />}
              title={label}
              onPress={() => {
                onClose();
                act();
              }}
            />
          ))}
      </View>
    </BottomSheet>
  );
}

/** Takes the phone's place for the customer's; true once it is saved. */
export async function captureLocation(id: string): Promise<boolean> {
  try {
    const at = await currentPosition();
    if (at) await saveCustomerLocation(id, at.latitude, at.longitude, await addressOf(at));
    tell(i18n.t(at ? 'mobile.field.location_saved' : 'mobile.field.perm_denied'));
    return at !== null;
  } catch (e) {
    tell(custErr(e));
    return false;
  }
}

const s = StyleSheet.create({
  actions: { flexDirection: 'row', gap: 6 },
  action: {
    ...kit.card,
    flex: 1,
    minHeight: 68,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 2,
    paddingVertical: 8,
    borderRadius: 14,
  },
  filled: { backgroundColor: colors.primary, borderColor: colors.primary },
  label: { ...fonts.bodyBold, maxWidth: '100%', fontSize: 12, textAlign: 'center', color: colors.text },
});
