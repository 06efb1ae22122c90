import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { joined } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { payMessage } from '../errors';
import { fourDecimals, mask } from '../kit';
import type { PayQuote } from '../payQuotes';

/** What an absence is paid, and how that was reckoned, or why it can't be. */
export function QuoteCard({ quote }: { quote: PayQuote }) {
  const { t } = useTranslation();
  const { ok, amount, daily_rate, basis, blockers, warnings, lines } = quote;
  const rate = `${t('mobile.hr2.w.daily_rate')}: ${fourDecimals(daily_rate)}`;
  return (
    <Panel fill={ok ? 'green' : 'orange'}>
      {ok ? (
        <>
          <Text style={[kit.title, { fontSize: 24 }]}>{mask(amount)}</Text>
          <Text style={kit.text}>{joined(rate, basis.rule && codeText('mobile.hr2.w.rate_rule.', basis.rule))}</Text>
        </>
      ) : (
        <Text style={kit.title}>{t('mobile.hr2.w.cannot_price')}</Text>
      )}
      {blockers.map((text) => (
        <Text key={text} style={[kit.text, { color: TINT.orange.fg }]}>{`• ${payMessage(text)}`}</Text>
      ))}
      {warnings.map((text) => (
        <Text key={text} style={kit.muted}>{`• ${payMessage(text)}`}</Text>
      ))}
      {Array.isArray(basis.months) && (
        <Text style={kit.muted}>{`${t('mobile.hr2.w.reference_months')}: ${basis.months.join(', ')}`}</Text>
      )}
      {lines.map((line, i) => (
        <Pair
          key={i}
          label={`${codeText('mobile.hr2.w.lines.', line.code, line.label)} · ${line.quantity} × ${fourDecimals(line.rate)}`}
          value={mask(line.amount)}
        />
      ))}
    </Panel>
  );
}
