import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { joined, money, NONE, serverQty } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { type AvtoWorkOrder, type AvtoWorkOrderPart, isIssued, issuePart } from '../serviceOrders';
import type { Act } from './jobs';
import { isOrderOpen } from './steps';

type Props = { order: AvtoWorkOrder; busy: string | null; act: Act };

/** The parts of a work order, and how many of them the store has issued. */
export function OrderParts({ order, busy, act }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const open = isOrderOpen(order.stage);
  const stateOf = (line: AvtoWorkOrderPart) => {
    if (isIssued(line)) return <Text style={[kit.strong, { color: TINT.green.fg }]}>{t('svcA.issued')}</Text>;
    if (!open) return null;
    const name = `issue:${line.id}`;
    const issue = () => act(name, () => issuePart(order.id, line));
    return <Button size="s" look="soft" label={t('svcA.issue')} busy={busy === name} onPress={issue} />;
  };
  return (
    <Panel title={t('svcA.parts')}>
      {order.parts.length === 0 && <Text style={kit.text}>{NONE}</Text>}
      {order.parts.map((line, i) => (
        <InnerRow
          key={line.id}
          first={i === 0}
          title={line.name}
          sub={joined(
            `${serverQty(line.qty)} × ${money(line.unit_price)}`,
            Number(line.issued_qty) > 0 && t('svcA.issued_n', { n: serverQty(line.issued_qty) }),
            line.note,
          )}
          subLines={4}
          right={stateOf(line)}
        />
      ))}
      {open && (
        <Button
          look="soft"
          icon="plus"
          label={t('svcA.add_loose_part')}
          onPress={() => router.navigate({ pathname: '/avto/service/part', params: { wo: order.id } })}
        />
      )}
    </Panel>
  );
}
