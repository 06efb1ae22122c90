import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { useStore } from 'zustand';
import { Button } from '@/ui/button';
import { money, unbroken } from '@/ui/format';
import { Line } from '@/ui/reportCards';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';
import type { PrjBilling } from '../billing';
import { type BillGroup, isPicked, type PickStore, pickedRows, togglePick, totalOf } from './picks';

type RowProps = {
  picks: PickStore;
  group: BillGroup;
  id: string;
  text: string;
  net: string;
  /** It can't be billed yet. */
  early?: boolean;
  first: boolean;
};

/** Something that can be billed, with a box to tick. */
export function BillRow({ picks, group, id, text, net, early, first }: RowProps) {
  const on = useStore(picks, ({ ticks }) => isPicked(ticks, group, id)) && !early;
  return (
    <Tap
      role="checkbox"
      on={on}
      disabled={early}
      name={`${text}, ${net}`}
      onPress={() => togglePick(picks, group, id)}
      style={[kit.row, s.row, !first && kit.divided, early && s.early]}
    >
      <TickBox on={on} />
      <Text style={[kit.text, kit.fill]}>{unbroken(text)}</Text>
      <Text style={kit.amount}>{unbroken(net)}</Text>
    </Tap>
  );
}

type TotalProps = {
  picks: PickStore;
  billable: PrjBilling['billable'];
  busy: boolean;
  onPress: () => Promise<unknown>;
};

/** What is ticked, and the button that bills it. */
export function BillTotal({ picks, billable, busy, onPress }: TotalProps) {
  const { t } = useTranslation();
  const total = useStore(picks, ({ ticks }) => totalOf(pickedRows(billable, ticks)));
  return (
    <>
      <Line label={t('prj.time.ms_net')} value={money(total)} />
      <Button label={t('prj.time.make_invoice')} busy={busy} disabled={total <= 0} onPress={onPress} />
    </>
  );
}

const s = StyleSheet.create({ row: { minHeight: 48, paddingVertical: 8 }, early: { opacity: 0.5 } });
