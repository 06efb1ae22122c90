import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, money } from '@/ui/format';
import { numberOf, sumMoney } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { creditText, debitText } from '../balances';
import { ENTRY_TONE, type JournalEntry, type JournalLine } from '../entries';

/** The document behind an entry. */
export const refText = ({ ref_type, ref_doc_no }: Pick<JournalEntry, 'ref_type' | 'ref_doc_no'>) =>
  ref_type ? joined(codeText('mobile.fin2.ref.', ref_type), ref_doc_no) : '';
export const sideText = ({ debit, credit }: Pick<JournalLine, 'debit' | 'credit'>) =>
  numberOf(debit) > 0 ? debitText(debit) : creditText(credit);

const MOST_LINES = 10;

export function EntryCard({ entry, onPress }: { entry: JournalEntry; onPress: () => void }) {
  const { t } = useTranslation();
  const { doc_no, entry_date, memo, status, lines } = entry;
  const about = refText(entry);
  return (
    <Tap onPress={onPress} style={[kit.card, styles.card]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{joined(doc_no || '—', fmtDate(entry_date))}</Text>
        <Text style={kit.amount}>{money(sumMoney(lines.map((line) => line.debit)))}</Text>
      </View>
      <Text style={kit.text} numberOfLines={2}>
        {memo || '—'}
      </Text>
      {about ? (
        <Text style={kit.muted} numberOfLines={1}>
          {about}
        </Text>
      ) : null}
      {status !== 'posted' && <Pill tone={ENTRY_TONE[status]} label={t(`mobile.fin2.gl.status_${status}`)} />}
      {lines.slice(0, MOST_LINES).map((line) => (
        <View key={line.id} style={kit.row}>
          <Text style={[kit.muted, kit.fill]} numberOfLines={1}>
            {`${line.account_code} ${line.account_name}`}
          </Text>
          <Text style={kit.muted}>{sideText(line)}</Text>
        </View>
      ))}
      {lines.length > MOST_LINES && (
        <Text style={kit.muted}>{t('mobile.acc3.ui.more_lines', { count: lines.length - MOST_LINES })}</Text>
      )}
    </Tap>
  );
}

const styles = StyleSheet.create({ card: { padding: 14, gap: 4 } });
