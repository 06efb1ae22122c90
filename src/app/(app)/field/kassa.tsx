import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fmtTime, joined, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { AddButton } from '@/ui/listKit';
import { numberOf } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { MenuGroup, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT } from '@/ui/theme';
import { useBusinessToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { fetchSettledKassa, type KassaMovement, type KassaState, xferErr } from '@/workspaces/field/kassa';
import { IncomingCard, OutgoingCard } from '@/workspaces/field/kassa/cards';

/** The money that the agent carries, and what of it is on its way. */
export default function KassaScreen() {
  const { data, error, refreshing, reload } = useFresh(fetchSettledKassa, {
    watch: useBusinessToday(), // its sums are today's
    errorText: xferErr,
  });
  if (!data) return <PageState error={error} onRetry={reload} />;
  return (
    <PageScroll error={error} refreshing={refreshing} onRefresh={() => reload(true)}>
      {data.kassa ? <Open state={data} kassa={data.kassa} reload={reload} /> : <None />}
    </PageScroll>
  );
}

function None() {
  const { t } = useTranslation();
  return (
    <Panel style={s.none} pad={24}>
      <Icon name="wallet-outline" size={44} color={colors.textMuted} />
      <Text style={kit.heading}>{t('mobile.xfer.no_kassa')}</Text>
      <Text style={[kit.text, s.centred]}>{t('mobile.xfer.no_kassa_sub')}</Text>
    </Panel>
  );
}

type OpenProps = { state: KassaState; kassa: NonNullable<KassaState['kassa']>; reload: () => unknown };

function Open({ state: { pending, movements }, kassa, reload }: OpenProps) {
  const { t } = useTranslation();
  const { id, name, balance, available, pending_out, collected_today, sent_today } = kassa;
  const incoming = pending.filter(({ to }) => to.id === id);
  const outgoing = pending.filter(({ from }) => from.id === id);
  return (
    <>
      <View style={s.dark}>
        <Text style={s.light}>{name}</Text>
        <Text style={s.balance}>{money(balance)}</Text>
        <Text style={s.light}>
          {t('mobile.xfer.today_line', { got: money(collected_today), sent: money(sent_today) })}
        </Text>
        {numberOf(pending_out) > 0 && (
          <Text style={s.light}>
            {t('mobile.xfer.available_line', { held: money(pending_out), free: money(available) })}
          </Text>
        )}
      </View>
      <AddButton label={t('mobile.xfer.send_money')} icon="cash-fast" to="/field/kassa-send" />
      {incoming.map((transfer) => (
        <IncomingCard key={transfer.id} transfer={transfer} reload={reload} />
      ))}
      {outgoing.map((transfer) => (
        <OutgoingCard key={transfer.id} transfer={transfer} reload={reload} />
      ))}
      <SectionLabel>{t('mobile.xfer.today_moves')}</SectionLabel>
      {movements.length === 0 ? (
        <Text style={kit.muted}>{t('mobile.xfer.no_moves')}</Text>
      ) : (
        <MenuGroup>
          {movements.map((move, i) => (
            <MoveRow key={move.id ?? `${move.at} ${i}`} move={move} first={i === 0} />
          ))}
        </MenuGroup>
      )}
    </>
  );
}

function MoveRow({ move: { kind, status, title, at, amount }, first }: { move: KassaMovement; first: boolean }) {
  const { t } = useTranslation();
  const what =
    kind === 'payment'
      ? t('mobile.xfer.mv_payment')
      : status === 'pending'
        ? t('mobile.xfer.mv_transfer_pending')
        : t('mobile.xfer.mv_transfer');
  const came = numberOf(amount) >= 0;
  return (
    <View style={[kit.row, s.move, !first && kit.divided]}>
      <View style={kit.fill}>
        <Text style={kit.strong} numberOfLines={1}>
          {title}
        </Text>
        <Text style={kit.muted}>{joined(fmtTime(at), what)}</Text>
      </View>
      <Text style={[kit.amount, { color: TINT[came ? 'green' : 'red'].fg }]}>
        {came ? '+' : ''}
        {money(amount)}
      </Text>
    </View>
  );
}

const s = StyleSheet.create({
  none: { alignItems: 'center' },
  centred: { textAlign: 'center' },
  dark: { gap: 6, padding: 18, borderRadius: 18, backgroundColor: colors.obsidian },
  light: { ...fonts.body, fontSize: 14.5, color: colors.mist },
  balance: { ...fonts.display, fontSize: 32, color: colors.primaryText },
  move: { minHeight: 56, paddingHorizontal: 14, paddingVertical: 8 },
});
