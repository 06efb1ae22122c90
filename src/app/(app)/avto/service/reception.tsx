import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { leadsToEarlier } from '@/ui/earlier';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageScroll } from '@/ui/pageScroll';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { avtoErr } from '@/workspaces/avto/errors';
import { isBadKm } from '@/workspaces/avto/numbers';
import { ActSection, DamageSection } from '@/workspaces/avto/reception/actSection';
import { CarSection, type DraftProps } from '@/workspaces/avto/reception/carSection';
import {
  type Booked,
  endReception,
  missingIn,
  newReception,
  type ReceptionDraft,
  receptionBody,
  useReception,
} from '@/workspaces/avto/reception/draft';
import { BaySection, JobsSection } from '@/workspaces/avto/reception/workSection';
import { useBays } from '@/workspaces/avto/service/bayChips';
import { useJobTypes } from '@/workspaces/avto/service/jobTypes';
import { vehicleName } from '@/workspaces/avto/serviceKit';
import { createReception } from '@/workspaces/avto/serviceOrders';

/** A booking brings its data. `new` asks for a new one; without both, the one that was begun goes on. */
type Params = Booked & { new?: string };

export default function ServiceReception() {
  const params = useParams<Params>();
  return <Reception key={`${params.booking} ${params.new}`} params={params} />;
}

function Reception({ params }: { params: Params }) {
  const draft = useReception((s) => s.draft);
  const [fresh] = useState(() => newReception(params));
  const [goesOn, setGoesOn] = useState(false);
  const asksForNew = params.booking ? draft?.booking !== params.booking : params.new !== undefined;
  if (draft && draft.key !== fresh.key && asksForNew && !goesOn) {
    return <Unfinished draft={draft} onGoOn={() => setGoesOn(true)} />;
  }
  const shown = draft ?? fresh;
  return <ReceptionForm key={shown.key} draft={shown} tabs={!params.booking} />;
}

/** Somebody has begun to enter another car. */
function Unfinished({ draft, onGoOn }: { draft: ReceptionDraft; onGoOn: () => void }) {
  const { t } = useTranslation();
  const car = vehicleName(draft.car) || [draft.make, draft.model, draft.search].filter(Boolean).join(' ');
  return (
    <PageScroll>
      <Panel title={t('svcA.unfinished', { car: car || draft.name || '—' })} gap={12}>
        <Text style={kit.text}>{t('svcA.unfinished_hint')}</Text>
        <Button label={t('svcA.unfinished_go_on')} onPress={onGoOn} />
        <Button look="line" tone="red" label={t('svcA.unfinished_new')} onPress={() => endReception(draft.key)} />
      </Panel>
    </PageScroll>
  );
}

/** Takes a car in: whose it is, what it came for, how it was handed over, and what is done first. */
function ReceptionForm({ draft, tabs }: { draft: ReceptionDraft; tabs: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const bays = useBays();
  const types = useJobTypes();
  const record = useRecord(null, { errorText: avtoErr });
  const set: DraftProps['set'] = (change) =>
    useReception.setState((now) => {
      const before = now.draft ?? draft;
      return { draft: { ...before, ...(typeof change === 'function' ? change(before) : change) } };
    });
  const card = (id: string) => ({ pathname: '/avto/service/order/[id]', params: { id } }) as const;
  const save = () => {
    if (isBadKm(draft.mileage)) return record.refuse(t('mobile.crm2.bad_number'));
    // What was switched off since is no longer chosen.
    const bay = !bays.data || bays.data.some(({ id }) => id === draft.bay) ? draft.bay : null;
    const jobs = draft.jobs.filter((id) => !types.data || types.data.some((type) => type.id === id));
    const body = receptionBody({ ...draft, bay, jobs });
    const write = { car: draft.car?.vin || body.vin || (body.plate ?? ''), body };
    return record.act(
      'save',
      () => createReception(write).catch(leadsToEarlier((id) => router.navigate(card(id)))),
      ({ id }) => {
        leave(() => router.replace(card(id)));
        endReception(draft.key);
      },
    );
  };
  const missing = missingIn(draft);
  return (
    <FormScreen record={record} saveLabel={t('svcA.create_order')} onSave={save} disabled={missing !== null}>
      {tabs && <AvtoTabs active="reception" />}
      <CarSection draft={draft} set={set} />
      <FormSection>
        <Field
          label={t('svcA.customer_name')}
          value={draft.name}
          onChangeText={(name) => set({ name })}
          autoCorrect={false}
        />
        <Field
          label={t('svcA.phone')}
          value={draft.phone}
          onChangeText={(phone) => set({ phone })}
          keyboardType="phone-pad"
          autoCorrect={false}
        />
        <ChoiceChips
          options={['customer', 'warranty']}
          selected={draft.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(kind) => t(`svcA.kind_${kind}`)}
        />
      </FormSection>
      <FormSection icon="message-alert-outline" title={t('svcA.complaint')}>
        <Field
          multiline
          accessibilityLabel={t('svcA.complaint')}
          placeholder={t('svcA.complaint_ph')}
          value={draft.complaint}
          onChangeText={(complaint) => set({ complaint })}
        />
      </FormSection>
      <ActSection draft={draft} set={set} />
      <DamageSection draft={draft} set={set} />
      <BaySection draft={draft} set={set} bays={bays} />
      <JobsSection draft={draft} set={set} types={types} />
      {missing && <Text style={kit.muted}>{t(`mobile.avto.${missing}`)}</Text>}
    </FormScreen>
  );
}
