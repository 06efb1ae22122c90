/*
 * Draws the sections of the form in which an intake channel is set up. The sections keep no state
 * of their own: they read the one form they are given and answer a change by calling set with just
 * the fields concerned, so what is typed shows once the form comes back changed. The stored
 * channel serves beside it for what the form has no words for, such as the names of former owners
 * or whether a secret exists. Choices of sources and users come from the shared meta answer, which
 * may still be loading or have failed.
 */
import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { OneChip } from '@/ui/chipSet';
import { ChoiceChips, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { ListField } from '@/ui/listField';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import type { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { toggled } from '@/ui/toggled';
import { type IntakeChannel, OWNER_MODES } from '../channels';
import { activeOf, type CrmMeta } from '../meta';
import { kindText } from './facts';
import { CampaignField, CodeField, Lines, SecretField } from './fields';
import { type ChannelForm, LEAD_FIELDS, mapLine, ruleLine } from './form';

/**
 * What the sections share. As set gets only the changed fields, it has to merge them into the
 * form; replacing the form with them would lose the rest.
 */
type Part = {
  form: ChannelForm;
  set: (change: Partial<ChannelForm>) => void;
  /** The channel as it is stored; none for a new one. */
  stored: IntakeChannel | null;
};
/**
 * Taken from the props of CampaignField, so that the sections follow when the type of its list
 * changes.
 */
type Campaigns = Pick<ComponentProps<typeof CampaignField>, 'campaigns'>;
/**
 * The whole answer and not just its data, because the sections also show its error and load it
 * again.
 */
type Meta = { meta: ReturnType<typeof useShared<CrmMeta>> };

/** What each lead of the channel gets. */
export function Defaults({ form, set, stored, meta, campaigns }: Part & Campaigns & Meta) {
  const { t } = useTranslation();
  // Until meta has answered there are no sources, and the "—" entry, which sets source_id to null,
  // is the only choice. A stored source that activeOf leaves out is not among the options, so its
  // name is shown as the placeholder instead.
  const sources = activeOf(meta.data?.sources ?? []).map(({ id, name }) => ({ id, label: name }));
  return (
    <FormSection icon="tag-outline" title={t('crm.intake.defaults')}>
      <ListField
        captioned
        list={meta}
        title={t('crm.intake.source')}
        options={[{ id: null, label: '—' }, ...sources]}
        selectedId={form.source_id}
        onSelect={(source_id) => set({ source_id })}
        placeholder={stored?.source_name ?? ''} // one that is out of use can't be chosen again
      />
      <CampaignField title={t('crm.intake.campaign')} campaigns={campaigns} value={form} onChange={set} />
      <Field
        label={t('crm.intake.product')}
        maxLength={120}
        value={form.product ?? ''}
        onChangeText={(product) => set({ product: product || null })}
      />
    </FormSection>
  );
}

/** Who works with the leads. */
export function Owners({ form, set, stored, meta }: Part & Meta) {
  const { t } = useTranslation();
  // The order of owner_ids matters: in round robin it is the order of turns. Choosing "none" only
  // hides the chips and leaves the ids in the form, so they are back when another mode is chosen.
  const { owner_mode, owner_ids } = form;
  // Empty while meta is not there. That is why the filter below asks for meta.data too: without it
  // each stored owner would pass for somebody who has left. The names of those come from
  // owner_names, which runs parallel to the stored owner_ids by index.
  const users = meta.data?.users ?? [];
  // Somebody who has left sales still gets leads until he is taken out.
  const others = (stored?.owner_ids ?? [])
    .map((id, i) => ({ id, name: stored?.owner_names?.[i] || '—' }))
    .filter(({ id }) => meta.data && !users.some((one) => one.id === id));
  const inTurn = owner_mode === 'round_robin';
  // Puts the turn before the name in round robin. indexOf gives -1 for somebody not chosen, which
  // becomes place 0 and leaves the name bare. With owner_ids ['b', 'a'] the chip of 'a' reads "2."
  // and its name, and it moves up to "1." once 'b' is taken out.
  const labelOf = (id: string, name: string) => {
    const place = owner_ids.indexOf(id) + 1;
    return inTurn && place > 0 ? `${place}. ${name}` : name;
  };
  // The chips wait for meta.data, and an inline state with a retry stands in their place until
  // then. The mode and the SMS switch don't depend on meta and can be changed meanwhile.
  return (
    <FormSection icon="account-arrow-right-outline" title={t('crm.intake.owner_rule')}>
      <ChoiceChips
        options={OWNER_MODES}
        selected={owner_mode}
        onSelect={(owner_mode) => set({ owner_mode })}
        labelOf={(mode) => t(`crm.intake.om_${mode}`)}
      />
      {owner_mode !== 'none' && (
        <>
          <FieldLabel>{t('crm.intake.owners')}</FieldLabel>
          {meta.data ? (
            <View style={kit.wrap}>
              {[...users, ...others].map(({ id, name }) => (
                <OneChip
                  key={id}
                  wraps
                  role="checkbox"
                  look="block"
                  label={labelOf(id, name)}
                  on={owner_ids.includes(id)}
                  onPress={() => set({ owner_ids: toggled(owner_ids, id) })}
                />
              ))}
            </View>
          ) : (
            <PageState inline error={meta.error} onRetry={() => meta.reload()} />
          )}
          {inTurn && <Text style={kit.muted}>{t('crm.intake.owners_hint')}</Text>}
        </>
      )}
      <ToggleRow
        title={t('crm.intake.notify_sms')}
        value={form.notify_sms}
        onChange={(notify_sms) => set({ notify_sms })}
      />
    </FormSection>
  );
}

/** What the source and the server know each other by. */
export function Connection({ form, set, stored }: Part) {
  const { t } = useTranslation();
  // The kind decides which fields exist: Google has one key, Meta and WhatsApp share the verify
  // token and the app secret, and the remaining kinds have nothing to enter.
  const { kind } = form;
  if (kind === 'google')
    return (
      <FormSection icon="key-outline" title={t('crm.intake.google_key')}>
        <CodeField
          accessibilityLabel={t('crm.intake.google_key')}
          maxLength={200}
          value={form.google_key ?? ''}
          onChangeText={(google_key) => set({ google_key })}
        />
      </FormSection>
    );
  // Leaves out "website" and "api". Below this line the kind is either "meta" or "whatsapp", which
  // the choice of icon relies on.
  if (kind !== 'meta' && kind !== 'whatsapp') return null;
  // Secrets never come back from the server, so SecretField is told by the *_set flags merely that
  // one is stored, while its value is what the form holds. An emptied verify token becomes null,
  // as do the two WhatsApp ids, whose names serve both as form fields and as the ends of their
  // text keys.
  return (
    <FormSection icon={kind === 'meta' ? 'key-outline' : 'whatsapp'} title={kindText(kind)}>
      <CodeField
        label={t('crm.intake.verify_token')}
        maxLength={80}
        value={form.meta_verify_token ?? ''}
        onChangeText={(token) => set({ meta_verify_token: token || null })}
      />
      {kind === 'meta' && (
        <SecretField
          label={t('crm.intake.page_token')}
          stored={!!stored?.meta_page_token_set}
          value={form.page_token}
          onChange={(page_token) => set({ page_token })}
        />
      )}
      <SecretField
        label={t('crm.intake.app_secret')}
        stored={!!stored?.meta_app_secret_set}
        value={form.app_secret}
        onChange={(app_secret) => set({ app_secret })}
      />
      {kind === 'whatsapp' && (
        <>
          {(['wa_app_id', 'wa_config_id'] as const).map((name) => (
            <CodeField
              key={name}
              label={t(`mobile.crm2.intake3.${name}`)}
              maxLength={60}
              value={form[name] ?? ''}
              onChangeText={(text) => set({ [name]: text || null })}
            />
          ))}
          <ToggleRow
            title={t('mobile.crm2.intake3.ads_only')}
            subtitle={t('mobile.crm2.intake3.ads_only_hint')}
            value={form.ads_only}
            onChange={(ads_only) => set({ ads_only })}
          />
        </>
      )}
    </FormSection>
  );
}

/** What a lead gets from the advertisement that it came by. */
export function AdRules({ form, set, campaigns }: Omit<Part, 'stored'> & Campaigns) {
  const { t } = useTranslation();
  // The order of the lines has a meaning, since the first rule that fits counts: a broad word
  // above a precise id would win over it. Lines hands draw one rule and a patch for that rule
  // alone, and onChange gets the whole new list. Emptied modules and product turn into null, while
  // match stays a text.
  return (
    <FormSection
      icon="bullhorn-outline"
      title={t('mobile.crm2.intake3.ad_rules')}
      subtitle={t('mobile.crm2.intake3.ad_rules_hint')}
    >
      <Lines
        lines={form.rules}
        onChange={(rules) => set({ rules })}
        make={ruleLine}
        addLabel={t('mobile.crm2.intake3.ar_add')}
        draw={(rule, patch) => (
          <>
            <Field
              label={t('mobile.crm2.intake3.ar_match')}
              maxLength={200}
              value={rule.match}
              onChangeText={(match) => patch({ match })}
            />
            <Field
              label={t('mobile.crm2.intake3.ar_modules')}
              maxLength={500}
              value={rule.modules ?? ''}
              onChangeText={(modules) => patch({ modules: modules || null })}
            />
            <Field
              label={t('mobile.crm2.intake3.ar_product')}
              maxLength={120}
              value={rule.product ?? ''}
              onChangeText={(product) => patch({ product: product || null })}
            />
            <CampaignField
              title={t('mobile.crm2.intake3.ar_campaign')}
              campaigns={campaigns}
              value={rule}
              onChange={patch}
            />
          </>
        )}
      />
    </FormSection>
  );
}

/** Which field of a lead each incoming one fills. */
export function FieldMap({ form, set }: Omit<Part, 'stored'>) {
  const { t } = useTranslation();
  // The ids are the codes of the lead's fields, and their labels are looked up behind "crm.f.".
  const fields = LEAD_FIELDS.map((id) => ({ id, label: codeText('crm.f.', id) }));
  // A line pairs an incoming name with a lead field, or with null for "—". The channel keeps the
  // map as a record by incoming name, so it has room for one field per name, while several names
  // may lead to the same field.
  return (
    <FormSection icon="swap-horizontal" title={t('crm.intake.field_map')} subtitle={t('crm.intake.field_map_hint')}>
      <Lines
        lines={form.map}
        onChange={(map) => set({ map })}
        make={mapLine}
        addLabel={t('crm.intake.fm_add')}
        draw={(line, patch) => (
          <>
            <CodeField
              accessibilityLabel={t('crm.intake.fm_key')}
              placeholder={t('crm.intake.fm_key')}
              maxLength={80}
              value={line.name}
              onChangeText={(name) => patch({ name })}
            />
            <SelectField
              title={t('crm.intake.field_map')}
              options={[{ id: null, label: '—' }, ...fields]}
              selectedId={line.field}
              onSelect={(field) => patch({ field })}
            />
          </>
        )}
      />
    </FormSection>
  );
}
