import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/ui/icon';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';

type Step = { id: string; name: string; color: string | null };
type Props<S> = {
  steps: readonly S[];
  /** Where the lead or the deal stands: it can't go there. */
  current: string | undefined;
  /** The others are out of the way then. */
  chosen: S | undefined;
  onChoose: (id: string | null) => void;
  /** Below the name, and at the end of the line. */
  subOf?: (step: S) => string | undefined;
  endOf?: (step: S) => string | undefined;
};

/** The statuses of a lead or the stages of a deal, of which one comes next. */
export function StepChoice<S extends Step>({ steps, current, chosen, onChoose, subOf, endOf }: Props<S>) {
  const { t } = useTranslation();
  return (
    <>
      <Panel gap={0}>
        {(chosen ? [chosen] : steps).map((step, i) => (
          <StepRow
            key={step.id}
            step={step}
            first={i === 0}
            current={step.id === current}
            on={step === chosen}
            sub={subOf?.(step)}
            end={endOf?.(step)}
            onPress={() => onChoose(step.id)}
          />
        ))}
      </Panel>
      {chosen && (
        <Tap role="link" onPress={() => onChoose(null)}>
          <Text style={kit.link}>{t('mobile.crm.change_step')}</Text>
        </Tap>
      )}
    </>
  );
}

type RowProps = {
  step: Step;
  first: boolean;
  current: boolean;
  on: boolean;
  sub?: string;
  end?: string;
  onPress: () => void;
};

function StepRow({ step: { name, color }, first, current, on, sub, end, onPress }: RowProps) {
  const { t } = useTranslation();
  return (
    <Tap
      role="radio"
      on={on}
      onPress={onPress}
      disabled={current}
      style={[kit.row, s.step, !first && kit.divided, current && s.current]}
    >
      <View style={[s.dot, { backgroundColor: color || colors.textMuted }]} />
      <View style={kit.fill}>
        <Text style={kit.text}>{name}</Text>
        {sub && <Text style={kit.muted}>{sub}</Text>}
      </View>
      {end && <Text style={kit.muted}>{end}</Text>}
      {current && <Text style={kit.muted}>{t('mobile.crm.current')}</Text>}
      {on && <Icon name="check" size={22} color={colors.primary} />}
    </Tap>
  );
}

const s = StyleSheet.create({
  step: { minHeight: 50, paddingVertical: 8 },
  current: { opacity: 0.55 },
  dot: { width: 11, height: 11, borderRadius: 5.5 },
});
