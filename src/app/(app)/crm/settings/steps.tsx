import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { sumQty } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useForm } from '@/ui/useRecord';
import { crmErr } from '@/workspaces/crm/errors';
import { actionText } from '@/workspaces/crm/lists';
import { applySalesSteps, fetchSalesSteps, type SalesSteps } from '@/workspaces/crm/meta';
import { mappingOf, numbersOf, statusesToMap, stepsFor } from '@/workspaces/crm/salesSteps';

/** Puts the standard steps of a sale in the place of the company's own statuses. */
export default function CrmSalesSteps() {
  const { t } = useTranslation();
  const [moved, setMoved] = useState<number | null>(null);
  const record = useForm(
    fetchSalesSteps,
    (): Record<string, string> => ({}),
    {},
    {
      errorText: crmErr,
      terms: ({ steps, current }) => [steps, current.map(({ leads: _, ...status }) => status)],
    },
  );
  const { data: there, form: chosen, set, reset } = record;
  const apply = () => {
    setMoved(null);
    return record.act(
      'apply',
      async (now) => {
        const { moved } = await applySalesSteps(mappingOf(now, chosen));
        return moved ?? sumQty(statusesToMap(now).map(({ leads }) => leads));
      },
      (moved) => {
        setMoved(moved);
        reset();
      },
    );
  };
  const old = there ? statusesToMap(there) : [];
  return (
    <FormScreen record={record} saveLabel={t('crm.steps.apply')} onSave={apply}>
      <Text style={kit.muted}>{t('crm.steps.sub')}</Text>
      <FormSection icon="stairs" title={t('crm.steps.new_list')}>
        {there && <Steps of={there} />}
      </FormSection>
      <FormSection icon="arrow-right-bold-outline" title={t('crm.steps.map')} subtitle={t('crm.steps.keep')}>
        {old.length === 0 && <Text style={kit.muted}>{t('crm.steps.nothing_to_map')}</Text>}
        {there &&
          old.map((status) => (
            <SelectField
              key={status.id}
              captioned
              title={joined(status.name, t('crm.steps.leads', { n: status.leads }))}
              options={stepsFor(status, there).map(({ code, name }) => ({
                id: code,
                label: `→ ${name}`,
              }))}
              placeholder="—"
              selectedId={chosen[status.id] ?? status.suggest ?? undefined}
              onSelect={(code) => code && set({ [status.id]: code })}
            />
          ))}
      </FormSection>
      {moved !== null && <Notice tone="green" icon="check" text={t('crm.steps.done', { n: moved })} />}
    </FormScreen>
  );
}

const Steps = ({ of }: { of: SalesSteps }) =>
  of.steps.map(({ code, name, color, action }, i) => (
    <View key={code} style={[kit.row, { gap: 8 }]}>
      <Text style={[kit.muted, s.number]}>{numbersOf(of)[i]}</Text>
      <View style={[s.dot, { backgroundColor: color || colors.textMuted }]} />
      <Text style={[kit.text, kit.fill]}>
        {name}
        {action !== 'none' && <Text style={kit.muted}>{` · ${actionText(action)}`}</Text>}
      </Text>
    </View>
  ));

const s = StyleSheet.create({
  number: { width: 20, textAlign: 'right' },
  dot: { width: 11, height: 11, borderRadius: 5.5 },
});
