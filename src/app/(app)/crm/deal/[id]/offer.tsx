import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DateField } from '@/ui/dateField';
import { FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { DueField } from '@/workspaces/crm/activity/dueField';
import { DealTotals } from '@/workspaces/crm/deal/totals';
import { fetchDeal, makeDealOffer, shareOfferPdf } from '@/workspaces/crm/deals';
import { crmErr } from '@/workspaces/crm/errors';
import { dueIn } from '@/workspaces/crm/times';

export default function CrmDealOffer() {
  const { id } = useParams<{ id: string }>();
  return <OfferForm key={id} id={id} />;
}

/** Makes an offer of a deal as it stands, and hands it over as a paper. */
function OfferForm({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/crm/deal/[id]', params: { id } });
  const [start] = useState(() => ({ until: '', follows: true, followUp: dueIn(3, 10) }));
  const record = useForm(
    () => fetchDeal(id),
    () => start,
    start,
    {
      errorText: crmErr,
      terms: ({ lines, totals, customer_name, lead_name }) => [
        ...[totals.mrr, totals.one_off, totals.first_year, customer_name, lead_name],
        lines.map((line) => [line.name, line.cycle, line.qty, line.unit, line.unit_price, line.discount_pct]),
      ],
    },
  );
  const { data, form, set } = record;
  const isEmpty = data?.lines.length === 0;
  const make = () =>
    record.act(
      'offer',
      async () => {
        const follow_up_at = data?.lead_id && form.follows ? form.followUp : null;
        const offer = await makeDealOffer(id, { valid_until: form.until || null, follow_up_at });
        await shareOfferPdf(offer).catch(() => {}); // the deal's card shares it as well
      },
      close,
    );
  return (
    <FormScreen record={record} saveLabel={t('crm.deal.make_offer')} onSave={make} disabled={!data?.is_open || isEmpty}>
      {data && <DealTotals month={data.totals.mrr} once={data.totals.one_off} year={data.totals.first_year} />}
      <FormSection icon="file-document-outline" title={t('crm.deal.offers')} subtitle={t('crm.deal.offer_hint')}>
        <DateField
          label={t('crm.deal.valid_until')}
          value={form.until}
          onChange={(until) => set({ until })}
          clearable
        />
        {data?.lead_id && (
          <>
            <ToggleRow title={t('crm.deal.follow_up')} value={form.follows} onChange={(follows) => set({ follows })} />
            {form.follows && (
              <DueField
                label={t('crm.deal.follow_up')}
                value={form.followUp}
                onChange={(followUp) => set({ followUp })}
              />
            )}
          </>
        )}
      </FormSection>
      {isEmpty && !record.refusal && <Text style={kit.error}>{t('crm.errors.deal_no_lines')}</Text>}
    </FormScreen>
  );
}
