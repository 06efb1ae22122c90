import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { DateRangeBar, useRange } from '@/ui/dateRangeBar';
import { Figure, Figures } from '@/ui/figure';
import { money, serverQty, unbroken } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT, type Tone, toneOf } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { isDear } from '@/workspaces/restaurant/dish/rules';
import { restErr } from '@/workspaces/restaurant/errors';
import { fetchMenuEngineering, type MenuEngineeringItem } from '@/workspaces/restaurant/reports';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const TONES: Partial<Record<string, Tone>> = { star: 'green', plowhorse: 'blue', puzzle: 'orange', dog: 'red' };
const NONE: MenuEngineeringItem[] = [];

const klassText = (klass: string) => codeText('mobile.rest2.me.klass.', klass);

/** Which dishes sell, and which of them earn. */
export default function MenuEngineering() {
  const { t } = useTranslation();
  const place = useRestaurant();
  const [range, setRange] = useRange();
  const [picked, pick] = useState<string | null>(null);
  const { from, to } = range;
  const report = useFresh(
    place.of(async (rid) => (await fetchMenuEngineering(rid, from, to)).items, NONE),
    { question: place.question(from, to), errorText: restErr },
  );
  return (
    <RestaurantPage record={report} head={<DateRangeBar value={range} onChange={setRange} />}>
      {(items) => (
        <>
          <Figures across={2}>
            {Object.entries(TONES).map(([klass, tone]) => (
              <Figure
                key={klass}
                valueFirst
                fill={tone}
                on={klass === picked}
                value={String(items.filter((one) => one.klass === klass).length)}
                label={klassText(klass)}
                onPress={() => pick(klass === picked ? null : klass)}
              />
            ))}
          </Figures>
          <Rows
            rows={picked ? items.filter(({ klass }) => klass === picked) : items}
            row={(item, first) => <Item item={item} first={first} />}
            empty={t('mobile.rest2.no_data')}
          />
        </>
      )}
    </RestaurantPage>
  );
}

function Item({ item, first }: { item: MenuEngineeringItem; first: boolean }) {
  const { t } = useTranslation();
  const share = numberOf(item.food_cost_pct);
  const facts = [
    `${t('mobile.rest2.me.qty')}: ${serverQty(item.qty)}`,
    `${t('mobile.rest2.me.sales')}: ${money(item.sales)}`,
    `${t('mobile.rest2.me.cost')}: ${money(item.cost)}`,
  ];
  return (
    <View style={[s.item, !first && kit.divided]}>
      <View style={s.line}>
        <Text style={[kit.title, kit.fill]} numberOfLines={2}>
          {item.name}
        </Text>
        <View style={s.klass}>
          <Pill label={klassText(item.klass)} tone={toneOf(TONES, item.klass)} />
        </View>
      </View>
      <Text style={kit.muted}>{unbroken(facts.join(' · '))}</Text>
      <View style={s.line}>
        <Text style={s.margin}>{unbroken(`${t('mobile.rest2.me.margin')}: ${money(item.margin)}`)}</Text>
        <Text style={[kit.muted, isDear(share) && s.dear]}>
          {`${t('mobile.rest2.me.food_cost')} ${share.toFixed(1)}%`}
        </Text>
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  item: { gap: 6, paddingVertical: 12 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 10 },
  klass: { maxWidth: '50%' },
  margin: { ...fonts.bodyBold, flexShrink: 1, fontSize: 14.5, color: TINT.green.fg },
  dear: { ...fonts.bodyBold, color: colors.danger },
});
