import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hasPerm, useAuthStore } from '@/core/session';
import { useUiHidden } from '@/core/uiLayout';
import { Button } from '@/ui/button';
import { ask, tell } from '@/ui/dialog';
import { minus, money } from '@/ui/format';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { Pair } from '@/ui/pair';
import { PickerSheet } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { useCartStore, useSaleExtras, useSaleTotals } from '@/workspaces/pos/cart';
import { CartLineRow } from '@/workspaces/pos/cart/cartLine';
import { CouponSheet } from '@/workspaces/pos/cart/couponSheet';
import { DiscountSheet, discountLabel } from '@/workspaces/pos/cart/discountSheet';
import { EmptyCart } from '@/workspaces/pos/cart/emptyCart';
import { holdCurrentSale, useHeldSales } from '@/workspaces/pos/heldSales';
import { giftReasonLabel, useGiftReasons, usePromotions } from '@/workspaces/pos/lists';
import { discountCapPct } from '@/workspaces/pos/pricing';
import { usePosSettings } from '@/workspaces/pos/settings';

const BASKET = 'basket';

export default function CartScreen() {
  const { t, i18n } = useTranslation();
  const isHidden = useUiHidden('pos');
  const claims = useAuthStore((s) => s.claims);
  const cap = discountCapPct(claims?.role, usePosSettings());
  const totals = useSaleTotals();
  const promotions = usePromotions();
  const { lineDiscounts, basketDiscount, couponId, gifts, ...extras } = useSaleExtras();
  const maySell = hasPerm(claims, 'sales.gift') && !isHidden('button.add_gift');
  const reasons = useGiftReasons(maySell);
  const [discounted, setDiscounted] = useState<string | null>(null); // a product, or the basket
  const [gifted, setGifted] = useState<string | null>(null);
  const [couponOpen, setCouponOpen] = useState(false);
  const empty = totals.lines.length === 0;
  const total = totals.grandTotal;
  const canClear = !isHidden('button.clear_basket');

  useEffect(() => void useHeldSales.getState().load(), []);
  useBasketHeader({ empty, total, canClear });
  if (empty) return <EmptyCart />;

  const line = totals.lines.find(({ product }) => product.id === discounted);
  const coupon = promotions.find(({ id }) => id === couponId);
  const discountable = !isHidden('button.line_discount');
  return (
    <View style={kit.page}>
      <FlatList
        style={kit.fill}
        contentContainerStyle={s.lines}
        data={totals.lines}
        keyExtractor={({ product }) => product.id}
        renderItem={({ item, index }) => (
          <CartLineRow
            line={item}
            index={index}
            discount={lineDiscounts[item.product.id] ?? null}
            onDiscount={discountable ? () => setDiscounted(item.product.id) : undefined}
            onGift={maySell ? () => setGifted(item.product.id) : undefined}
          />
        )}
      />
      <Foot
        coupon={coupon?.name ?? null}
        onCoupon={
          couponId || promotions.some((one) => one.promo_type === 'coupon') ? () => setCouponOpen(true) : undefined
        }
        onBasket={isHidden('button.basket_discount') ? undefined : () => setDiscounted(BASKET)}
      />
      <DiscountSheet
        visible={discounted !== null}
        title={line?.product.name_az ?? t('mobile.pos2.basket_discount')}
        gross={discounted === BASKET ? Math.max(0, totals.subtotal - totals.lineDiscountTotal) : (line?.gross ?? 0)}
        initial={discounted === BASKET ? basketDiscount : (discounted && lineDiscounts[discounted]) || null}
        cap={cap}
        onSave={(discount) => {
          if (discounted === BASKET) extras.setBasketDiscount(discount);
          else if (discounted) extras.setLineDiscount(discounted, discount);
        }}
        onClose={() => setDiscounted(null)}
      />
      <CouponSheet
        visible={couponOpen}
        promotions={promotions}
        applied={coupon?.name ?? null}
        hasCoupon={couponId !== null}
        onApply={({ id, discount_pct }) => extras.applyCoupon(id, Number(discount_pct) || 0)}
        onRemove={() => extras.setBasketDiscount(null)}
        onClose={() => setCouponOpen(false)}
      />
      <PickerSheet
        visible={gifted !== null}
        title={t('mobile.pos2.gift.reason')}
        options={[
          { id: null, label: t('mobile.pos2.gift.not_gift') },
          ...reasons.map((reason) => ({ id: reason.id, label: giftReasonLabel(reason, i18n.language) })),
        ]}
        selectedId={(gifted && gifts[gifted]) || null}
        onSelect={(reason) => {
          if (gifted) extras.setGift(gifted, reason);
          setGifted(null);
        }}
        onClose={() => setGifted(null)}
      />
    </View>
  );
}

function useBasketHeader({ empty, total, canClear }: { empty: boolean; total: number; canClear: boolean }) {
  const { t } = useTranslation();
  const hold = async () => {
    const title = t('mobile.pos2.held.title');
    try {
      const no = await holdCurrentSale(total);
      if (no) tell(title, t('mobile.pos2.held.held_as', { no }));
    } catch {
      tell(title, t('mobile.pos2.held.not_kept')); // in the basket or in the list it still is
    }
  };
  const clear = async () => {
    const yes = await ask({
      title: t('mobile.pos.clear_cart_title'),
      message: t('mobile.pos.clear_cart_body'),
      yes: t('mobile.pos.clear_cart_confirm'),
      danger: true,
    });
    if (yes) useCartStore.getState().clear();
  };
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <HeaderSquare icon="pause" label={t('mobile.pos2.held.hold')} onPress={hold} disabled={empty} />
        {canClear && (
          <HeaderSquare
            icon="trash-can-outline"
            label={t('mobile.pos.clear_cart_confirm')}
            onPress={clear}
            disabled={empty}
          />
        )}
      </HeaderActions>
    ),
  });
}

type FootProps = { coupon: string | null; onCoupon?: Press; onBasket?: Press };

function Foot({ coupon, onCoupon, onBasket }: FootProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { bottom } = useSafeAreaInsets();
  const basketDiscount = useSaleExtras((s) => s.basketDiscount);
  const totals = useSaleTotals();
  const amount = money(totals.grandTotal);
  return (
    <View style={[s.foot, { paddingBottom: 10 + bottom }]}>
      {totals.discountTotal > 0 && (
        <>
          <Pair label={t('mobile.pos.subtotal')} value={money(totals.subtotal)} />
          <Pair label={t('mobile.pos.discount')} value={minus(totals.discountTotal)} />
        </>
      )}
      {totals.spendFree.map(({ id, name }) => (
        <Text key={id} style={[kit.muted, { color: colors.greenDeep }]}>
          {t('mobile.pos2.spend_free', { name })}
        </Text>
      ))}
      {totals.birthdayDiscount > 0 && (
        <Pair label={t('mobile.pos2.loyalty.birthday_discount')} value={minus(totals.birthdayDiscount)} />
      )}
      {totals.pointsDiscount > 0 && (
        <Pair
          label={t('mobile.pos2.loyalty.points_discount', { points: totals.usablePoints })}
          value={minus(totals.pointsDiscount)}
        />
      )}
      <View style={s.links}>
        {onCoupon && (
          <Tap onPress={onCoupon}>
            <Text style={kit.link}>
              {coupon ? t('mobile.pos2.coupon.applied', { name: coupon }) : t('mobile.pos2.coupon.add')}
            </Text>
          </Tap>
        )}
        {onBasket && (
          <Tap onPress={onBasket}>
            <Text style={kit.link}>
              {basketDiscount
                ? `${t('mobile.pos2.basket_discount_value', { value: discountLabel(basketDiscount) })} · ${minus(totals.basketDiscountAmt)}`
                : t('mobile.pos2.add_basket_discount')}
            </Text>
          </Tap>
        )}
      </View>
      <Pair bold="both" label={t('mobile.pos.total')} value={amount} none="hide" />
      <Text style={[kit.muted, s.vat]}>{t('mobile.pos.incl_vat', { amount: money(totals.vatTotal) })}</Text>
      <Button size="l" label={t('mobile.pos.pay', { amount })} onPress={() => router.navigate('/pos/checkout')} />
    </View>
  );
}

const s = StyleSheet.create({
  lines: { padding: 12, gap: 8 },
  foot: {
    gap: 4,
    paddingHorizontal: 16,
    paddingTop: 10,
    borderTopWidth: 1,
    borderTopColor: colors.border,
    backgroundColor: colors.footer,
  },
  links: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    columnGap: 16,
    rowGap: 8,
    paddingVertical: 8,
  },
  vat: { textAlign: 'right', marginTop: -4, marginBottom: 8 },
});
