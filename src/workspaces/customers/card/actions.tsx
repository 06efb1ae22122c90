/*
 * Offers what a user can do at a customer's: a row of main buttons, a sheet for the rarer actions,
 * and a function that saves the phone's position as the customer's. Both components show an entry
 * by the user's rights and leave navigation to the `open` they are given, with a path and its
 * parameters. The sheet keeps no state: the parent owns `visible` and `locating`, and hears of
 * choices through `onClose` and `onLocate`.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { addressOf, currentPosition } from '@/core/position';
import { i18n } from '@/i18n/i18n';
import { tell } from '@/ui/dialog';
import { FitText } from '@/ui/fitText';
import { Icon, type IconName } from '@/ui/icon';
import { type PickerOption, PickerSheet } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import type { DepositRow } from '@/workspaces/consignment/settlements';
import { saveCustomerLocation } from '@/workspaces/field/customerCard';
import { custErr } from '../errors';
import type { Open } from './open';
import { type Rights, returnScreen } from './rules';

type ActionProps = { icon: IconName; label: string; filled?: boolean; onPress: Press };

function Action({ icon, label, filled, onPress }: ActionProps) {
  // One colour for the icon and, on a filled button, the label, so that both stand out from the
  // primary background.
  const ink = filled ? colors.primaryText : colors.primary;
  return (
    <Tap name={label} onPress={onPress} style={[s.action, filled && s.filled]}>
      <Icon name={icon} size={26} color={ink} />
      <FitText style={[s.label, filled && { color: ink }]}>{label}</FitText>
    </Tap>
  );
}

type Customer = { id: string; name: string; open: Open; rights: Rights };
type ActionsProps = Customer & { stores: readonly DepositRow[] | null; hasDeposit: boolean };

/** What the user does at this customer's. */
export function Actions({ id, name, open, rights, stores, hasDeposit }: ActionsProps) {
  const { t } = useTranslation();
  // Serves twice: its being set shows the return button, and its value is the path opened. That
  // path also decides whether the name is passed on.
  const back = returnScreen(rights, hasDeposit);
  // With exactly one store there is nothing to choose, so its settlement opens directly. With two
  // or more, the customer goes to `/field/new` with the action already set.
  const settle = () =>
    stores?.length === 1
      ? open('/field/settle', { store: stores[0].store_id })
      : open('/field/new', { customer: id, action: 'settle' });
  // Hides the button when `stores` is null or empty, so `settle` runs from it only with at least
  // one store.
  const settles = rights.settle && !!stores?.length;
  // Gives nothing rather than an empty row. A button added below needs its condition here too, or
  // it stays hidden when it is the only one.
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
  // Keeps the condition, the option and its action together, in the order shown. The ids must be
  // unique, since the choice is looked up by id. The prices entry has no condition, so the sheet
  // is never empty.
  const entries: [shown: boolean, option: PickerOption, act: () => void][] = [
    [
      rights.edit,
      { id: 'edit', label: t('mobile.customers_form.edit'), icon: 'pencil-outline' },
      () => open('/manage/customers/edit/[id]', { id }),
    ],
    [
      rights.locate,
      {
        id: 'gps',
        label: t(locating ? 'mobile.field.capturing' : 'mobile.field.use_current'),
        icon: 'crosshairs-gps',
      },
      onLocate,
    ],
    [
      rights.locate,
      { id: 'pin', label: t('mobile.field.drop_pin'), icon: 'map-marker-plus-outline' },
      () => open('/field/pin', { customer: id }),
    ],
    [
      rights.sellFromVan,
      { id: 'van', label: t('mobile.field.van_sale'), icon: 'truck-outline' },
      () => open('/field/van-sale', named),
    ],
    [
      rights.seeOrders,
      { id: 'orders', label: t('mobile.field.cust_orders'), icon: 'clipboard-list-outline' },
      () => open('/field/orders', named),
    ],
    [true, { id: 'prices', label: t('mobile.prices.title'), icon: 'tag-outline' }, () => open('/field/prices', named)],
  ];
  // The options and the lookup in `onSelect` share this filtered list, so a hidden entry's action
  // can't be reached.
  const shown = entries.filter(([may]) => may);
  return (
    <PickerSheet
      visible={visible}
      title={name}
      options={shown.map(([, option]) => option)}
      onSelect={(chosen) => {
        // Closes the sheet before acting, so it is not left open over the screen the action opens.
        // An id that matches no entry does nothing.
        onClose();
        shown.find(([, option]) => option.id === chosen)?.[2]();
      }}
      onClose={onClose}
    />
  );
}

/** Takes the phone's place for the customer's; true once it is saved. */
export async function captureLocation(id: string): Promise<boolean> {
  try {
    const at = await currentPosition();
    // The address is awaited before the save is called, so if that lookup throws, nothing is
    // saved. Without a position the save is skipped, the user is told of the permission and the
    // result is false.
    if (at) await saveCustomerLocation(id, at.latitude, at.longitude, await addressOf(at));
    tell(i18n.t(at ? 'mobile.field.location_saved' : 'mobile.field.perm_denied'));
    return at !== null;
  } catch (e) {
    // Errors from the position, the address and the save all end here: the user is told and the
    // caller gets false, not an exception.
    tell(custErr(e));
    return false;
  }
}

const s = StyleSheet.create({
  actions: { flexDirection: 'row', gap: 8 },
  action: {
    ...kit.card,
    flex: 1,
    minHeight: 68,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 4,
    paddingVertical: 8,
    borderRadius: 14,
  },
  filled: { backgroundColor: colors.primary, borderColor: colors.primary },
  label: { ...fonts.bodyBold, maxWidth: '100%', fontSize: 13.5, color: colors.text },
});
