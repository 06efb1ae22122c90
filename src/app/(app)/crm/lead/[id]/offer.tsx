import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField, DigitField } from '@/ui/numberField';
import { oneMark } from '@/ui/numbers';
import { ResultPage } from '@/ui/resultPage';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { DueField } from '@/workspaces/crm/activity/dueField';
import { badPct } from '@/workspaces/crm/dealLines';
import { shareOfferPdf } from '@/workspaces/crm/deals';
import { crmErr } from '@/workspaces/crm/errors';
import { fetchLead, fetchOfferLast, issueLeadOffer } from '@/workspaces/crm/leads';
import { fetchCrmMeta, fetchDealsMeta } from '@/workspaces/crm/meta';
import { type OfferForm, offerForm, offerTerms } from '@/workspaces/crm/offer/form';
import { PlanPicker } from '@/workspaces/crm/offer/planPicker';
import { OfferPrice, priceTexts, useOfferPrice } from '@/workspaces/crm/offer/price';
import { dueIn } from '@/workspaces/crm/times';

export default function CrmLeadOffer() {
  const { id } = useParams<{ id: string }>();
  return <LeadOffer key={id} id={id} />;
}

async function load(id: string) {
  const [lead, meta, deals, last] = await Promise.all([
    ...([fetchLead(id), fetchCrmMeta(), fetchDealsMeta()] as const),
    fetchOfferLast(id).catch(() => null),
  ]);
  return { lead, last, plans: deals.plans.filter((plan) => plan.is_active), discounts: meta.sees_all };
}
const newOffer = (): OfferForm => ({ plans: [], users: '1', sector: '', discount: '', followUp: dueIn(3, 10) });

/** Prices what a lead needs, and makes an offer of it. */
function LeadOffer({ id }: { id: string }) {
  const { t } = useTranslation();
  const [start] = useState(newOffer);
  const [issued, setIssued] = useState<IssuedOffer | null>(null);
  const record = useForm(
    () => load(id),
    (there) => ({ ...start, ...offerForm(there) }),
    start,
    { errorText: crmErr, terms: () => undefined, proposes: true }, // what is agreed to is the price, which is asked for once more
  );
  const { data, form, set } = record;
  const discounts = !!data?.discounts;
  const chosen = form.plans.filter((plan) => data?.plans.some(({ id }) => id === plan)); // one may have gone out of use
  const terms = data && offerTerms({ ...form, plans: chosen }, discounts);
  const price = useOfferPrice(id, terms, chosen.length > 0);
  const seen = price.isCurrent ? price.data : null;
  if (issued) {
    const another = async () => {
      const message = t('crm.offer2.another', { doc: issued.doc_no });
      if (await ask({ title: t('crm.offer2.another_q'), message, yes: t('crm.offer2.button') })) setIssued(null);
    };
    return <Issued lead={id} offer={issued} onAnother={another} />;
  }
  const issue = async () => {
    if (!terms || !seen) return;
    await record.act(
      'issue',
      () =>
        issueLeadOffer(id, terms, form.followUp, seen.preview).catch((e) => {
          price.retry();
          throw e;
        }),
      (made) => setIssued({ ...made, sums: priceTexts(seen.users, seen.preview) }),
    );
  };
  const none = data?.plans.length === 0;
  return (
    <FormScreen
      record={record}
      saveLabel={t('mobile.crm.issue_offer')}
      onSave={issue}
      disabled={!terms || !seen || !data?.lead.is_open}
    >
      <Text style={kit.heading}>{data?.lead.company || data?.lead.name}</Text>
      <FormSection>
        <DigitField
          label={t('crm.offer2.users')}
          value={form.users}
          onChange={(users) => set({ users })}
          maxLength={5}
        />
        <Field
          label={t('crm.offer2.sector')}
          placeholder={t('crm.offer2.sector_ph')}
          value={form.sector}
          onChangeText={(sector) => set({ sector })}
          maxLength={200}
        />
      </FormSection>
      {none && <Text style={kit.muted}>{t('crm.offer2.no_plans')}</Text>}
      <PlanPicker plans={data?.plans ?? []} chosen={chosen} onChange={(plans) => set({ plans })} />
      <FormSection icon="calculator" title={t('crm.offer2.price_title')}>
        {chosen.length === 0 && <Text style={kit.muted}>{t('crm.offer2.pick_products')}</Text>}
        {(terms || price.data) && (
          <OfferPrice
            price={price}
            plans={data?.plans ?? []}
            onRetry={() => {
              record.reload();
              price.retry();
            }}
          />
        )}
        {discounts && (
          <DecimalField
            label={t('crm.offer2.discount')}
            value={form.discount}
            onChange={(discount) => set({ discount: oneMark(discount) })}
            fault={badPct(form.discount) ? t('mobile.crm2.bad_pct') : null}
            placeholder="0"
            maxLength={5}
          />
        )}
      </FormSection>
      <FormSection icon="phone-clock" title={t('crm.act2.next_call')} subtitle={t('crm.act2.hint_offer')}>
        <DueField label={t('crm.due')} value={form.followUp} onChange={(followUp) => set({ followUp })} />
      </FormSection>
      {data && !data.lead.is_open && <ErrorLine text={t('crm.errors.lead_closed')} />}
    </FormScreen>
  );
}

type IssuedOffer = Awaited<ReturnType<typeof issueLeadOffer>> & { sums: string[] };
type IssuedProps = { lead: string; offer: IssuedOffer; onAnother: () => void };

/** The offer that was made, to be handed over as a paper. */
function Issued({ lead, offer: { id, doc_no, sums }, onAnother }: IssuedProps) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/crm/lead/[id]', params: { id: lead } });
  const { busy, error, run } = useAction(crmErr);
  return (
    <ResultPage
      icon="file-document-check-outline"
      tone="green"
      title={t('crm.offer2.issued', { doc: doc_no })}
      lines={[...sums, id ? null : t('crm.offer2.no_pdf')]}
      closeLabel={t('mobile.crm.back_to_lead')}
      onClose={close}
    >
      {id ? (
        <Button
          size="l"
          icon="share-variant-outline"
          label={t('mobile.crm.share_pdf')}
          busy={busy !== null}
          onPress={async () => {
            await run('share', () => shareOfferPdf({ id, doc_no }));
          }}
        />
      ) : (
        <Button look="line" label={t('crm.offer2.button')} onPress={onAnother} />
      )}
      {error && <ErrorLine text={error} />}
    </ResultPage>
  );
}
