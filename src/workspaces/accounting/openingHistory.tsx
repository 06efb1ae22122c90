import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DayField } from '@/ui/dayField';
import { addDays } from '@/ui/days';
import { fmtDate, joined, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import type { OpeningBalances } from './opening';

/** What each save has written. */
export function OpeningHistory({ money: nodes, money_moves: moves }: OpeningBalances) {
  const { t } = useTranslation();
  const [node, setNode] = useState<string | null>(null);
  const [from, setFrom] = useState('');
  const [to, setTo] = useState('');
  const shown = moves.filter(
    (move) => (!node || move.node_id === node) && (!from || move.entry_date >= from) && (!to || move.entry_date <= to),
  );
  const moved = nodes.filter(({ id }) => moves.some((move) => move.node_id === id));
  const all = t('mobile.acc3.opbal.all');
  return (
    <>
      <SectionLabel>{t('mobile.acc3.opbal.history')}</SectionLabel>
      <Text style={kit.muted}>{t('mobile.acc3.opbal.history_hint')}</Text>
      <SelectField
        captioned
        title={t('mobile.acc3.opbal.col_name')}
        options={[{ id: null, label: all }, ...moved.map(({ id, name }) => ({ id, label: name }))]}
        selectedId={node ?? undefined}
        onSelect={(id) => setNode(id ?? null)}
        placeholder={all}
      />
      <DayField
        sheet
        clear
        label={t('mobile.acc3.opbal.from')}
        value={from}
        after="2000-01-01"
        until={to || '2099-12-31'}
        onChange={setFrom}
      />
      <DayField
        sheet
        clear
        label={t('mobile.acc3.opbal.to')}
        value={to}
        after={from ? addDays(from, -1) : '2000-01-01'}
        until="2099-12-31"
        onChange={setTo}
      />
      {shown.length === 0 && <Text style={kit.muted}>{t('mobile.acc3.opbal.no_match')}</Text>}
      {shown.length > 0 && (
        <Panel pad={0} gap={0}>
          {shown.map(({ id, node_name, entry_date, note, amount }, i) => (
            <InnerRow
              key={id}
              first={i === 0}
              title={node_name}
              sub={joined(fmtDate(entry_date), note)}
              right={
                <Text style={[kit.amount, { color: numberOf(amount) < 0 ? colors.danger : TINT.green.fg }]}>
                  {(numberOf(amount) > 0 ? '+' : '') + money(amount)}
                </Text>
              }
            />
          ))}
        </Panel>
      )}
    </>
  );
}
