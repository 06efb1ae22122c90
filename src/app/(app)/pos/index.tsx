import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { useSyncStore } from '@/core/syncStore';
import { Button } from '@/ui/button';
import { FitText } from '@/ui/fitText';
import { fmtTime, money, unbroken } from '@/ui/format';
import { Icon, type IconName } from '@/ui/icon';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { UnsentJobs } from '@/ui/unsentJobs';
import { useHeader } from '@/ui/useHeader';
import { CatalogScreen } from '@/workspaces/pos/catalogScreen';
import { UnsureSales } from '@/workspaces/pos/checkout/unsureSales';
import { useHeldSales } from '@/workspaces/pos/heldSales';
import { OpenShiftPanel } from '@/workspaces/pos/openShift';
import { usePosSettings } from '@/workspaces/pos/settings';
import { loadCurrentShift, loadLocations, useShiftStore } from '@/workspaces/pos/shiftStore';
import type { Shift } from '@/workspaces/pos/shifts';
import { TILL_WRITES } from '@/workspaces/pos/unsent';

export default function PosHome() {
  const { t } = useTranslation();
  const shift = useShiftStore((s) => s.shift);
  const loading = useShiftStore((s) => s.loading);
  const place = usePlace(shift);
  const sent = useSyncStore((s) => s.pendingCount === 0);
  const loaded = useRef(false);
  useFocusEffect(
    useCallback(() => {
      // Each sale changes the drawer. An opening that is being filled in stays as it is.
      if (loaded.current && sent && useShiftStore.getState().shift) loadCurrentShift();
    }, [sent]),
  );
  // Also below a screen that a link has opened: the whole till goes by its shift.
  useEffect(() => {
    loaded.current = true;
    loadCurrentShift();
    useHeldSales.getState().load();
  }, []);
  useHeader({
    headerTitle: () => (
      <View style={s.head}>
        <Text style={s.title} accessibilityRole="header">
          {t('mobile.pos.title')}
        </Text>
        {place && <FitText style={s.place}>{place}</FitText>}
      </View>
    ),
  });

  const unsent = (
    <>
      <UnsentJobs kinds={TILL_WRITES} />
      <UnsureSales />
    </>
  );
  if (!shift) return loading ? <PageState /> : <OpenShiftPanel>{unsent}</OpenShiftPanel>;
  return (
    <View style={kit.page}>
      <ShiftStrip shift={shift} />
      <View style={s.unsent}>{unsent}</View>
      <Actions />
      <CatalogScreen />
    </View>
  );
}

/** The name of the shop in which the shift runs. */
function usePlace(shift: Shift | null) {
  const [place, setPlace] = useState<string | null>(null);
  const id = shift?.location_id;
  useEffect(() => {
    let over = false;
    setPlace(null);
    if (id) {
      loadLocations().then(
        (rows) => !over && setPlace(rows.find((row) => row.id === id)?.name ?? null),
        () => {},
      );
    }
    return () => {
      over = true;
    };
  }, [id]);
  return place;
}

const WORDS = 100; // with less beside it, the button goes below
function ShiftStrip({ shift }: { shift: Shift }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { fontScale } = useWindowDimensions();
  const { current_expected_cash: cash } = shift;
  const known = cash !== null && cash !== undefined;
  const facts = [
    t('mobile.pos.shift_since', { time: fmtTime(shift.started_at) }),
    known && t('mobile.pos2.in_drawer', { amount: money(cash) }),
  ];
  return (
    <View style={s.strip}>
      <View style={s.open} />
      <View style={[s.facts, { flexBasis: WORDS * fontScale }]}>
        <Text style={kit.title}>{t('mobile.pos.shift_open')}</Text>
        {facts.map(
          (fact) =>
            fact && (
              <Text key={fact} style={kit.muted}>
                {unbroken(fact)}
              </Text>
            ),
        )}
        {shift.offline && (
          <Text style={[kit.muted, { color: TINT.orange.fg }]}>{t('mobile.pos2.offline_shift_badge')}</Text>
        )}
      </View>
      <Button
        size="s"
        look="line"
        tone="red"
        icon="logout"
        label={t('mobile.pos.close_shift')}
        onPress={() => router.navigate('/pos/close-shift')}
      />
    </View>
  );
}

function Actions() {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((s) => s.claims);
  const settings = usePosSettings();
  const count = useHeldSales((s) => s.list.length);
  const returns =
    hasPerm(claims, 'pos.refund') || (hasPerm(claims, 'pos.use') && settings?.pos_cashier_can_return === true);
  return (
    <View style={s.actions}>
      <Action icon="swap-vertical" label={t('mobile.pos2.cash.button')} onPress={() => router.navigate('/pos/cash')} />
      {returns && (
        <Action
          icon="undo-variant"
          label={t('mobile.pos2.returns.button')}
          onPress={() => router.navigate('/pos/returns')}
        />
      )}
      {count > 0 && (
        <Action
          icon="pause-circle-outline"
          label={t('mobile.pos2.held.recall_n', { count })}
          onPress={() => router.navigate('/pos/held')}
        />
      )}
      {hasPerm(claims, 'cash.read') && (
        <Action icon="history" label={t('mobile.pos2.shifts.button')} onPress={() => router.navigate('/pos/shifts')} />
      )}
    </View>
  );
}

const Action = ({ icon, label, onPress }: { icon: IconName; label: string; onPress: Press }) => (
  <Tap onPress={onPress} style={s.action} name={label}>
    <Icon name={icon} size={20} color={colors.primary} />
    <FitText style={s.actionText}>{label}</FitText>
  </Tap>
);

const s = StyleSheet.create({
  head: { alignItems: 'center' },
  title: { ...fonts.bodyBold, fontSize: 17, color: colors.text },
  place: { ...fonts.body, fontSize: 12.5, color: colors.textMuted },
  strip: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 10,
    rowGap: 6,
    paddingHorizontal: 16,
    paddingBottom: 8,
  },
  facts: { flexGrow: 1, flexShrink: 1 },
  open: { width: 10, height: 10, borderRadius: 5, backgroundColor: colors.greenDeep },
  unsent: { paddingHorizontal: 16 },
  actions: { flexDirection: 'row', gap: 8, paddingHorizontal: 16, paddingBottom: 10 },
  action: {
    ...kit.card,
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: 52,
    gap: 2,
    paddingHorizontal: 4,
  },
  actionText: { ...fonts.bodyMedium, fontSize: 12.5, color: colors.text },
});
