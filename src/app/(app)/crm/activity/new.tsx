import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { createActivity } from '@/workspaces/crm/activities';
import { DueField } from '@/workspaces/crm/activity/dueField';
import {
  type ActivityForm,
  activityBody,
  endOf,
  endsTooEarly,
  hasTime,
  isPast,
  newActivity,
  SPANS,
} from '@/workspaces/crm/activity/newActivity';
import { NextStepSection, openNext } from '@/workspaces/crm/activity/nextStep';
import { hasResult, ResultFields } from '@/workspaces/crm/activity/result';
import { fetchDeal } from '@/workspaces/crm/deals';
import { crmErr } from '@/workspaces/crm/errors';
import { fetchLead } from '@/workspaces/crm/leads';
import { ACT_KINDS } from '@/workspaces/crm/records';

type Params = { lead?: string; deal?: string; kind?: string };

export default function CrmNewActivity() {
  const params = useParams<Params>();
  return <NewActivity key={JSON.stringify(params)} {...params} />;
}

/** Plans something for a lead or a deal, or writes down what has taken place. */
function NewActivity({ lead, deal, kind: wanted }: Params) {
  const { t } = useTranslation();
  const close = useClose('/crm/day');
  const [start] = useState(() => newActivity(ACT_KINDS.find((kind) => kind === wanted) ?? 'call'));
  const record = useForm(
    async () => {
      const [ofLead, ofDeal] = await Promise.all([lead ? fetchLead(lead) : null, deal ? fetchDeal(deal) : null]);
      return { lead: ofLead, deal: ofDeal };
    },
    () => start,
    start,
    { errorText: crmErr, terms: () => undefined },
  );
  const { data, form, set } = record;
  const { kind, done } = form;
  const past = isPast(form);
  const head = data?.deal ? joined(data.deal.doc_no, data.deal.title) : data?.lead?.company || data?.lead?.name;
  const of = { lead_id: data?.lead?.id ?? null, deal_id: data?.deal?.id ?? null };
  const save = () =>
    record.act('save', () => createActivity(activityBody(form, of)).catch(openNext(() => set({ plan: true }))), close);
  return (
    <FormScreen
      record={record}
      saveLabel={t('crm.save')}
      onSave={save}
      disabled={
        (!of.lead_id && !of.deal_id) || (done && kind === 'call' && !hasResult(kind, form)) || endsTooEarly(form)
      }
    >
      {head && <Panel title={head} />}
      <FormSection icon="calendar-plus" title={t('crm.log_title')}>
        <ChoiceChips
          label={t('mobile.crm.kind')}
          options={ACT_KINDS}
          selected={kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(kind) => codeText('crm.kind.', kind)}
        />
        <Field
          label={t('crm.subject')}
          value={form.subject}
          onChangeText={(subject) => set({ subject })}
          placeholder={codeText('crm.kind.', kind)}
          maxLength={200}
        />
        {kind !== 'note' && <ToggleRow title={t('crm.log_done_now')} value={done} onChange={(done) => set({ done })} />}
      </FormSection>
      {hasTime(form) && <TimeSection form={form} set={set} />}
      {past && kind !== 'note' && (
        <FormSection icon="check-circle-outline" title={t('crm.result')}>
          <ResultFields kind={kind} form={form} set={set} duration={false} />
        </FormSection>
      )}
      <FormSection>
        <Field
          label={t('crm.f.note')}
          value={form.note}
          onChangeText={(note) => set({ note })}
          maxLength={2000}
          multiline
        />
      </FormSection>
      {past && (
        <NextStepSection
          by="plan"
          on={form.plan}
          onSwitch={(plan) => set({ plan })}
          value={form.next}
          onChange={(next) => set({ next })}
        />
      )}
    </FormScreen>
  );
}

type TimeProps = { form: ActivityForm; set: (change: Partial<ActivityForm>) => void };

/** When it is due; of a meeting also how long it takes, and where. */
function TimeSection({ form, set }: TimeProps) {
  const { t } = useTranslation();
  const meeting = form.kind === 'meeting';
  return (
    <FormSection icon="clock-outline" title={t(meeting ? 'crm.kind.meeting' : 'crm.due')}>
      <DueField
        label={t(meeting ? 'mobile.crm.starts' : 'crm.due')}
        value={form.start}
        onChange={(start) => set({ start })}
      />
      {meeting && (
        <>
          <ChoiceChips
            label={t('mobile.crm.duration')}
            options={SPANS}
            selected={form.span}
            onSelect={(span) => set({ span, end: endOf(form) })}
            labelOf={(span) => (span === 'other' ? t('mobile.crm.other_time') : t('mobile.crm.n_min', { n: span }))}
          />
          {form.span === 'other' && (
            <DueField label={t('crm.meet.ends')} value={form.end} onChange={(end) => set({ end })} />
          )}
          {endsTooEarly(form) && <Text style={kit.error}>{t('crm.errors.ends_before_start')}</Text>}
          <Field label={t('crm.place')} value={form.place} onChangeText={(place) => set({ place })} maxLength={300} />
          <Field
            label={t('crm.link')}
            value={form.link}
            onChangeText={(link) => set({ link })}
            keyboardType="url"
            autoCapitalize="none"
            autoCorrect={false}
            maxLength={500}
          />
        </>
      )}
    </FormSection>
  );
}
