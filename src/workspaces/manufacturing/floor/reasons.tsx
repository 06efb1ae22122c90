import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ownName } from '@/i18n/ownName';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { WholeWords } from '@/ui/wholeWords';
import { mfgErr } from '../errors';
import { type DowntimeReason, fetchDowntimeReasons, keptDowntimeReasons } from '../reasons';

type Props = { kind: 'downtime' | 'scrap'; value: string | null; onChange: (value: string) => void };
/** The server knows a reason for scrap by its code. */
const sentAs = ({ kind }: Props, { id, code }: DowntimeReason) => (kind === 'scrap' && code) || id;

/** Why an operation stands still, or why goods went to waste: large enough for gloves. */
export function ReasonChoice(props: Props) {
  const { kind, value, onChange } = props;
  const { t, i18n } = useTranslation();
  const { data, error, reload } = useFresh(() => fetchDowntimeReasons(kind), {
    focus: false,
    copy: () => keptDowntimeReasons(kind),
    errorText: mfgErr,
  });
  if (!data) return <PageState inline error={error} onRetry={() => reload()} />;
  const active = data.filter((reason) => reason.active);
  if (active.length === 0) return <Text style={kit.muted}>{t('mobile.mfg2.floor.no_reasons')}</Text>;
  return (
    <View style={kit.wrap}>
      {active.map((reason) => {
        const on = sentAs(props, reason) === value;
        return (
          <Tap
            key={reason.id}
            role="radio"
            on={on}
            onPress={() => onChange(sentAs(props, reason))}
            style={[s.tile, on && s.on]}
          >
            <WholeWords style={[kit.strong, on && s.ink]}>
              {ownName(i18n.language, reason.name_az, reason.name_ru, reason.name_en)}
            </WholeWords>
            {reason.planned && kind === 'downtime' && (
              <Text style={[kit.muted, on && s.ink]}>{t('mobile.mfg2.floor.planned_stop')}</Text>
            )}
          </Tap>
        );
      })}
    </View>
  );
}

const s = StyleSheet.create({
  tile: {
    flexBasis: '45%',
    flexGrow: 1,
    minHeight: 56,
    justifyContent: 'center',
    padding: 10,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: colors.inputBorder,
    backgroundColor: colors.surface,
  },
  on: { borderColor: TINT.red.fg, backgroundColor: TINT.red.bg },
  ink: { color: TINT.red.fg },
});
