import { useTranslation } from 'react-i18next';
import { textOf } from '@/i18n/i18n';
import { joined, money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { TINT } from '@/ui/theme';
import type { AvtoLifetime } from '../vehicles';

type Line = AvtoLifetime['lines'][number];
type Props = {
  lifetime: AvtoLifetime;
  /** Writes a plus before what has come in, and tells used parts from metal. */
  signed?: boolean;
};

const inkOf = (amount: string | number) => TINT[Number(amount) < 0 ? 'red' : 'green'].fg;

/** What a car has brought and cost in all its years. */
export function Lifetime({ lifetime: { lines, total }, signed }: Props) {
  const { t } = useTranslation();
  const nameOf = ({ kind, count, year, ref }: Line) => {
    const name = textOf(`lifeA.l_${kind}`, { n: count ?? 0, defaultValue: kind });
    return signed ? name + (year ? ` (${year})` : '') : joined(name, year ? String(year) : null, ref);
  };
  const sumOf = ({ kind, amount, parts, metal }: Line) => {
    if (!signed) return money(amount);
    if (kind === 'parts_metal') return `+${money(parts ?? 0)} + ${money(metal ?? 0)}`;
    return (Number(amount) < 0 ? '' : '+') + money(amount);
  };
  return (
    <Panel title={t('lifeA.lifetime_title')}>
      {lines.map((line, i) => (
        <Pair
          key={`${i} ${line.kind}`}
          label={nameOf(line)}
          value={sumOf(line)}
          color={signed || Number(line.amount) < 0 ? inkOf(line.amount) : undefined}
        />
      ))}
      <Pair
        label={t('lifeA.total_profit')}
        value={(signed && Number(total) > 0 ? '+' : '') + money(total)}
        color={inkOf(total)}
        bold="both"
        line="above"
      />
    </Panel>
  );
}
