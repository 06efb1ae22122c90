import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDateTime, joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT, type Tone, toneOf } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import { type CountLine, moveFaCountLine, setFaCountLine } from '../counts';
import { faErr } from '../errors';
import { cardPath, FA } from '../texts';
import { canTick, RESULT_MARK, RESULT_TONE } from './rules';

/** Where it should be, who answers for it, and who has seen it when. */
const detailOf = (line: CountLine, registered: string) =>
  joined(
    line.result === 'other_location' && line.registered_location && `${registered}: ${line.registered_location}`,
    line.responsible,
    line.scanned_at && [fmtDateTime(line.scanned_at), line.scanned_by].filter(Boolean).join(' '),
  );

type Props = {
  count: string;
  line: CountLine;
  /** The count is open, and the user may change it. */
  open: boolean;
  /** An asset found here can be moved here: one place is counted, not all. */
  movable: boolean;
  reload: () => unknown;
  say: (text: string, tone: Tone) => void;
};

export function CountLineRow({ count, line, open, movable, reload, say }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { busy, refusal, act } = useRowAction(reload, { title: '', row: line, errorText: faErr });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each refusal
  useEffect(() => {
    if (refusal) say(refusal, 'red');
  }, [refusal]);

  const { result, asset_id, asset_no, name, scanned_code, note, action } = line;
  const ticks = open && canTick(line);
  const openCard = asset_id ? () => router.navigate(cardPath(asset_id)) : undefined;
  const tick = () => act('tick', () => setFaCountLine(count, line.id, result !== 'found'));
  const move = () =>
    act(
      'move',
      () => moveFaCountLine(count, line.id),
      () => say(t('fa.cnt.moved'), 'green'),
    );
  const describe = () =>
    router.navigate({
      pathname: `${FA}/note`,
      params: { count, line: line.id, code: scanned_code ?? '', note: note ?? '' },
    });

  const detail = detailOf(line, t('fa.cnt.registered'));
  return (
    <View style={[kit.card, styles.card]}>
      <Tap
        role={ticks ? 'checkbox' : 'button'}
        on={ticks ? result === 'found' : undefined}
        busy={busy === 'tick'}
        disabled={busy !== null}
        onPress={ticks ? tick : openCard}
        onLongPress={ticks ? openCard : undefined}
        style={styles.row}
      >
        {busy === 'tick' ? (
          <ActivityIndicator size="small" color={colors.primary} style={styles.spinner} />
        ) : (
          <Icon name={RESULT_MARK[result]} size={28} color={TINT[toneOf(RESULT_TONE, result)].fg} />
        )}
        <View style={styles.texts}>
          <Text style={kit.title} numberOfLines={2}>
            {joined(asset_no, name || t('fa.cnt.unknown_code'))}
          </Text>
          {!asset_id && scanned_code && (
            <Text style={styles.code} numberOfLines={1} ellipsizeMode="middle">
              {scanned_code}
            </Text>
          )}
          {!!detail && <Text style={kit.muted}>{detail}</Text>}
          {!!note && <Text style={styles.note}>{note}</Text>}
          {!!action && <Text style={kit.muted}>{codeText('fa.cnt.act.', action)}</Text>}
        </View>
      </Tap>
      {open && result === 'other_location' && !action && movable && (
        <Button
          size="s"
          look="soft"
          icon="map-marker-check-outline"
          label={t('fa.cnt.move_here')}
          busy={busy === 'move'}
          onPress={move}
          style={styles.chip}
        />
      )}
      {open && result === 'unknown' && (
        <Button
          leads
          size="s"
          look="soft"
          icon="pencil-outline"
          label={t(note ? 'mobile.fa.edit_note' : 'mobile.fa.add_note')}
          onPress={describe}
          style={styles.chip}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: 4, marginBottom: 10, paddingHorizontal: 12, paddingVertical: 10 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 44 },
  spinner: { width: 28, height: 28 },
  texts: { flex: 1, gap: 2 },
  code: { ...fonts.mono, fontSize: 13.5, color: colors.textMuted },
  note: { ...kit.muted, fontStyle: 'italic' },
  chip: { alignSelf: 'flex-start', marginLeft: 40 },
});
