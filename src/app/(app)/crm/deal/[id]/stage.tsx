import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ChoiceChips, Field, FieldLabel, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchDeal, setDealStage } from '@/workspaces/crm/deals';
import { crmErr } from '@/workspaces/crm/errors';
import { activeOf, type DealStage, fetchCrmMeta, fetchDealsMeta } from '@/workspaces/crm/meta';

const START = { stage: null as string | null, reason: null as string | null, note: '' };

export default function CrmDealStage() {
  const { id } = useParams<{ id: string }>();
  return <StageForm key={id} id={id} />;
}

/** Moves a deal to another stage; a lost one says why. */
function StageForm({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/crm/deal/[id]', params: { id } });
  const record = useForm(
    async () => {
      const [deal, deals, crm] = await Promise.all([fetchDeal(id), fetchDealsMeta(), fetchCrmMeta()]);
      return { deal, stages: activeOf(deals.stages), reasons: crm.lost_reasons.filter((reason) => reason.is_active) };
    },
    () => START,
    START,
    { errorText: crmErr, terms: ({ deal }) => deal.stage?.id ?? null },
  );
  const { data, form, set } = record;
  const current = data?.deal.stage?.id;
  const stage = data?.stages.find((one) => one.id === form.stage && one.id !== current);
  const lost = stage?.kind === 'lost';
  const move = (stage: DealStage) =>
    record.act(
      'move',
      () =>
        setDealStage(id, {
          stage_id: stage.id,
          lost_reason_id: lost ? form.reason : null,
          note: form.note.trim() || null,
        }),
      close,
    );
  const choose = (stage: string | null) => {
    record.refuse(null);
    set({ stage });
  };
  return (
    <FormScreen
      record={record}
      saveLabel={stage ? t('mobile.crm.apply_step', { step: stage.name }) : t('crm.apply')}
      onSave={async () => stage && move(stage)}
      disabled={!stage || (lost && !form.reason)}
    >
      <Text style={kit.heading}>{data?.deal.title}</Text>
      <Panel gap={0}>
        {(stage ? [stage] : (data?.stages ?? [])).map((one, i) => (
          <StageRow
            key={one.id}
            stage={one}
            first={i === 0}
            current={one.id === current}
            on={one === stage}
            onPress={() => choose(one.id)}
          />
        ))}
      </Panel>
      {stage && (
        <>
          <Tap role="link" onPress={() => choose(null)}>
            <Text style={kit.link}>{t('mobile.crm.change_step')}</Text>
          </Tap>
          <FormSection title={stage.name}>
            {lost && (
              <>
                <FieldLabel required>{t('crm.lost_reason')}</FieldLabel>
                <ChoiceChips
                  options={data?.reasons.map((reason) => reason.id) ?? []}
                  selected={form.reason}
                  onSelect={(reason) => set({ reason })}
                  labelOf={(reason) => data?.reasons.find((one) => one.id === reason)?.name ?? ''}
                />
              </>
            )}
            <Field
              label={t('crm.status_note')}
              value={form.note}
              onChangeText={(note) => set({ note })}
              maxLength={2000}
              multiline
            />
          </FormSection>
        </>
      )}
    </FormScreen>
  );
}

type RowProps = { stage: DealStage; first: boolean; current: boolean; on: boolean; onPress: () => void };

function StageRow({ stage: { name, kind, color, probability }, first, current, on, onPress }: RowProps) {
  const { t } = useTranslation();
  return (
    <Tap
      role="radio"
      on={on}
      onPress={onPress}
      disabled={current}
      style={[kit.row, s.stage, !first && kit.divided, current && s.current]}
    >
      <View style={[s.dot, { backgroundColor: color || colors.textMuted }]} />
      <Text style={[kit.text, kit.fill]}>{name}</Text>
      {kind === 'open' && <Text style={kit.muted}>{`${probability}%`}</Text>}
      {current && <Text style={kit.muted}>{t('mobile.crm.current')}</Text>}
      {on && <Icon name="check" size={22} color={colors.primary} />}
    </Tap>
  );
}

const s = StyleSheet.create({
  stage: { minHeight: 50, paddingVertical: 8 },
  current: { opacity: 0.55 },
  dot: { width: 11, height: 11, borderRadius: 5.5 },
});
