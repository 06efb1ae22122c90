import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { PortalCatalogItem } from '@/core/portal';
import { RemoteImage } from '@/platform/remoteImage';
import { money, NONE, serverQty, unbroken, uom, writeNumber } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { isBadQty, numberOf, roundMoney } from '@/ui/numbers';
import { OrderableRow } from '@/ui/orderableRow';
import { Stepper } from '@/ui/stepper';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { mediaUrl } from '../shared';

const priceText = ({ price, currency, unit }: PortalCatalogItem) => {
  const amount = numberOf(price, Number.NaN, Number.NaN);
  const text = Number.isNaN(amount) ? NONE : writeNumber(amount, { decimals: 2 });
  return `${text} ${currency || 'AZN'}${unit ? ` / ${uom(unit)}` : ''}`;
};

type Props = { item: PortalCatalogItem; text: string; onChange: (id: string, text: string) => void };

/** A product that can be ordered; a keystroke in another row leaves this one as it is. */
export const CatalogRow = memo(function CatalogRow({ item, text, onChange }: Props) {
  const { t } = useTranslation();
  const name = item.name || NONE;
  const picture = mediaUrl(item.image_url);
  const left = item.available_qty;
  const count = isBadQty(text) ? 0 : numberOf(text);
  const [typing, setTyping] = useState(false);
  return (
    <OrderableRow
      name={name}
      chosen={count > 0}
      picture={
        <View style={s.frame}>
          {picture ? (
            <RemoteImage uri={picture} style={StyleSheet.absoluteFill} />
          ) : (
            <Icon name="image-outline" size={24} color={colors.textMuted} />
          )}
        </View>
      }
      add={{ label: t('portal.add'), onPress: () => onChange(item.product_id, '1') }}
      quantity={
        (text !== '' || typing) && (
          <Stepper
            name={name}
            value={text}
            wrong={isBadQty(text)}
            onChange={(typed) => onChange(item.product_id, typed)}
            onStart={() => setTyping(true)}
            onEnd={() => {
              setTyping(false);
              if (numberOf(text, 0, 1) === 0) onChange(item.product_id, '');
            }}
          />
        )
      }
    >
      <Text style={kit.muted}>{`${t('portal.price_label')}: ${priceText(item)}`}</Text>
      {left !== null && left !== undefined && (
        <Text style={[kit.muted, { color: numberOf(left) > 0 ? TINT.green.fg : colors.danger }]}>
          {numberOf(left) > 0 ? t('portal.in_stock', { n: serverQty(left) }) : t('portal.out_of_stock')}
        </Text>
      )}
      {count > 0 && (
        <Text style={kit.strong}>
          {unbroken(`${t('portal.total')}: ${money(roundMoney(count * numberOf(item.price)))}`)}
        </Text>
      )}
    </OrderableRow>
  );
});

const s = StyleSheet.create({
  frame: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: 12,
    backgroundColor: colors.well,
  },
});
