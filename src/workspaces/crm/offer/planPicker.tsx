import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import type { PricePlan } from '../meta';
import { planRule, plansByKind } from '../plans';

type Props = { plans: readonly PricePlan[]; chosen: readonly string[]; onChange: (chosen: string[]) => void };

/** The price plans of an offer, by their kinds. */
export const PlanPicker = ({ plans, chosen, onChange }: Props) =>
  plansByKind(plans).map(([kind, rows]) => (
    <View key={kind} style={{ gap: 8 }}>
      <SectionLabel>{codeText('crm.deal.kind.', kind)}</SectionLabel>
      <Panel gap={0}>
        {rows.map((plan, i) => {
          const on = chosen.includes(plan.id);
          return (
            <Tap
              key={plan.id}
              role="checkbox"
              on={on}
              onPress={() => onChange(on ? chosen.filter((id) => id !== plan.id) : [...chosen, plan.id])}
              style={[kit.row, { minHeight: 56, paddingVertical: 8 }, i > 0 && kit.divided]}
            >
              <TickBox on={on} />
              <View style={kit.fill}>
                <Text style={kit.title}>{plan.name}</Text>
                {!!plan.description && (
                  <Text style={kit.muted} numberOfLines={3}>
                    {plan.description}
                  </Text>
                )}
                <Text style={[kit.muted, { color: colors.primary }]}>{planRule(plan)}</Text>
              </View>
            </Tap>
          );
        })}
      </Panel>
    </View>
  ));
