import { type ReactNode, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { KeyboardRoom } from '@/platform/keyboard';
import { ChipSet } from '@/ui/chipSet';
import { ListFrame } from '@/ui/listFrame';
import { kit } from '@/ui/styles';
import { useWorking } from '@/ui/working';
import type { ExpPayChange, ExpPayMonth } from '../expPay';
import { ChangeRow, LineRow, type UserLine, withUser } from './lines';
import { m2, useExpText } from './text';

const TABS = ['sales', 'history'] as const;

type Props = {
  /** YYYY-MM */
  month: string;
  /** What stands above the documents: figures, cards. */
  head: ReactNode;
  /** There are cards above whose documents can be listed. */
  tabs: boolean;
  /** The month with its documents; null until it has come. */
  answer: ExpPayMonth | null;
  history: ExpPayChange[] | null;
  /** Stands in place of documents that have not come. */
  error: string | null;
  showExpeditor: boolean;
  /** The sums below the documents. */
  sums?: boolean;
  refreshing: boolean;
  onRefresh: () => void;
};

/** A month of expeditor pay: cards, then its documents or its changes, of which there may be thousands. */
export function MonthList({ month, head, tabs, answer, history, error, showExpeditor, ...p }: Props) {
  const { x } = useExpText();
  const working = useWorking();
  const [tab, setTab] = useState<(typeof TABS)[number]>('sales');
  const cards = answer?.cards ?? [];
  const lines = !tabs || tab === 'sales';
  const rows: (UserLine | ExpPayChange)[] | null = lines ? answer && withUser(cards) : history;
  return (
    <KeyboardRoom style={kit.fill}>
      <ListFrame
        items={rows}
        keyOf={(row) => ('field' in row ? row.id : `${row.user_id} ${row.doc_type} ${row.doc_id}`)}
        row={(row) =>
          'field' in row ? (
            <ChangeRow change={row} showExpeditor={showExpeditor} />
          ) : (
            <LineRow
              line={row}
              card={cards.find((card) => card.user_id === row.user_id)}
              month={month}
              paidOnly={!!answer?.paid_only}
              showExpeditor={showExpeditor}
            />
          )
        }
        head={
          <>
            {head}
            {tabs && (
              <ChipSet
                options={TABS}
                value={tab}
                onChange={setTab}
                labelOf={(one) => x(`tab_${one}`)}
                look="segment"
                tabs
                disabled={working}
              />
            )}
          </>
        }
        foot={
          p.sums &&
          lines &&
          answer && (
            <Text style={[kit.strong, s.sums]}>
              {`${x('sales')}: ${m2(answer.lines_net)} · ${x('bonus')}: ${m2(answer.lines_bonus)}`}
            </Text>
          )
        }
        error={rows ? null : error}
        empty={x(lines ? 'no_lines' : 'no_history')}
        refreshing={p.refreshing}
        onRefresh={p.onRefresh}
      />
    </KeyboardRoom>
  );
}

const s = StyleSheet.create({ sums: { textAlign: 'right' } });
