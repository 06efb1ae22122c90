import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { PortalCatalogItem } from '@/core/portal';
import { RemoteImage } from '@/platform/remoteImage';
import { money, NONE, serverQty, uom, writeNumber } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { isBadGoods, numberOf } from '@/ui/numbers';
import { Stepper } from '@/ui/stepper';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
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
  const count = isBadGoods(text) ? 0 : numberOf(text);
  return (
    <View style={[kit.row, s.row, count > 0 && s.chosen]}>
      <View style={s.frame}>
        {picture ? (
          <RemoteImage uri={picture} style={StyleSheet.absoluteFill} />
        ) : (
          <Icon name="image-outline" size={24} color={colors.textMuted} />
        )}
      </View>
      <View style={s.texts}>
        <Text style={kit.title} numberOfLines={3}>
          {name}
        </Text>
        <Text style={kit.muted}>{`${t('portal.price_label')}: ${priceText(item)}`}</Text>
        {left !== null && left !== undefined && (
          <Text style={[kit.muted, { color: numberOf(left) > 0 ? TINT.green.fg : colors.danger }]}>
            {numberOf(left) > 0 ? t('portal.in_stock', { n: serverQty(left) }) : t('portal.out_of_stock')}
          </Text>
        )}
        {count > 0 && <Text style={kit.strong}>{`${t('portal.total')}: ${money(count * numberOf(item.price))}`}</Text>}
      </View>
      <View style={s.end}>
        {text === '' ? (
          <Tap name={`${name}: ${t('portal.add')}`} onPress={() => onChange(item.product_id, '1')} style={s.add}>
            <Icon name="plus" size={22} color={colors.primary} />
          </Tap>
        ) : (
          <Stepper
            name={name}
            value={text}
            wrong={isBadGoods(text)}
            onChange={(typed) => onChange(item.product_id, typed)}
            // Until then it may become 0.5.
            onEnd={() => numberOf(text, 0, 1) === 0 && onChange(item.product_id, '')}
          />
        )}
      </View>
    </View>
  );
});

const s = StyleSheet.create({
  row: {
    ...kit.card,
    flexWrap: 'wrap',
    rowGap: 0,
    borderRadius: 14,
    paddingLeft: 10,
    paddingRight: 6,
    paddingVertical: 8,
  },
  chosen: { borderColor: colors.primary, backgroundColor: TINT.purple.bg },
  frame: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: 12,
    backgroundColor: colors.well,
  },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 130, gap: 1 }, // on a narrow phone the quantity goes below it
  end: { marginLeft: 'auto' },
  add: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: TINT.purple.bg,
  },
});
