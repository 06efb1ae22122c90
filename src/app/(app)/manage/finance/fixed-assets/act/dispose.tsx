import { useTranslation } from 'react-i18next';
import { UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { i18n } from '@/i18n/i18n';
import { ChoiceChips, Field } from '@/ui/form';
import { SearchField } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { aboveZero, isBadMoney } from '@/ui/numbers';
import { ActDate, ActForm, actScreen, PreviewPanel, useAct, usePreview } from '@/workspaces/assets/act/act';
import { Calculation } from '@/workspaces/assets/act/calculation';
import { type DisposalForm, disposalBody, disposalDay } from '@/workspaces/assets/act/rules';
import { WORKING } from '@/workspaces/assets/assets';
import {
  DISPOSAL_KINDS,
  disposeFaAsset,
  fetchFaCustomers,
  previewFaDisposal,
  SETTLEMENTS,
} from '@/workspaces/assets/disposals';
import { faErr } from '@/workspaces/assets/errors';
import { disposalKindText, disposalPath, settlementText } from '@/workspaces/assets/texts';

const START: DisposalForm = { kind: 'sale', date: '', amount: '', settlement: 'receivable', customer: null, note: '' };

const findCustomers = async (text: string) =>
  (await fetchFaCustomers(text)).map(({ id, name, phone }) => ({ id, name, sub: phone }));

/** An asset goes only once: of a disposal whose answer was lost its number is told, not that this one can be sent as well. */
const disposalErr = (e: unknown) =>
  e instanceof UnsureError && e.reason === 'earlier'
    ? `${i18n.t('mobile.common.booked.there')}: ${Object(e.found).doc_no}`
    : faErr(e);

/** Sells an asset, or takes it off the books without a price. */
function Dispose({ id }: { id: string }) {
  const { t } = useTranslation();
  const isOwner = useAuthStore(({ claims }) => hasPerm(claims, '*'));
  const act = useAct(id, START, { dayOf: disposalDay, errorText: disposalErr });
  const { form, set, data: asset, day } = act;
  const { kind, settlement, customer } = form;
  const isSale = kind === 'sale';
  const { amount_incl_vat: amount } = disposalBody(form, day);
  const canGo = !!asset && WORKING.includes(asset.status) && !(isSale && isBadMoney(form.amount));
  const preview = usePreview(canGo ? () => previewFaDisposal(id, kind, day, amount) : null, [
    ...[kind, day, amount],
    ...[asset?.cost, asset?.nbv],
  ]);
  const isPriced = !!aboveZero(form.amount) && (settlement !== 'receivable' || !!customer);
  // After a lost answer the asset may be gone already: then only another press finds out.
  const isKnown = preview.data !== null || (preview.error !== null && act.refusal !== null);
  const waits = preview.data?.needs_approval && !isOwner;

  const save = () => {
    const body = disposalBody(form, act.dayNow());
    const buyer = (body.customer_id && customer?.name) || null;
    return act.send(
      () => disposeFaAsset(id, body, buyer),
      (made) => disposalPath(made.id),
    );
  };
  return (
    <ActForm
      act={act}
      icon="delete-outline"
      hint={t('mobile.fa3.dispose_hint')}
      label={t(waits ? 'mobile.fa3.send_for_approval' : 'mobile.fa3.dispose_confirm')}
      onSave={save}
      ready={isKnown && (!isSale || isPriced)}
      below={
        <PreviewPanel title={t('mobile.fa3.disposal_calc')} preview={preview}>
          {(found) => (
            <Calculation
              found={found}
              settlement={isSale ? settlement : null}
              isInUse={asset?.status !== 'not_in_use'}
              isOwner={isOwner}
            />
          )}
        </PreviewPanel>
      }
    >
      <ChoiceChips
        label={t('mobile.fa3.disposal_kind')}
        options={DISPOSAL_KINDS}
        selected={kind}
        onSelect={(chosen) => set({ kind: chosen })}
        labelOf={disposalKindText}
      />
      <ActDate act={act} />
      {isSale && (
        <>
          <MoneyField
            required
            label={t('mobile.fa3.sale_amount')}
            helper={t('mobile.fa3.sale_amount_hint')}
            placeholder="0,00"
            value={form.amount}
            onChange={(typed) => set({ amount: typed })}
          />
          <ChoiceChips
            label={t('mobile.fa3.settlement')}
            options={SETTLEMENTS}
            selected={settlement}
            onSelect={(chosen) => set({ settlement: chosen })}
            labelOf={settlementText}
          />
          <SearchField
            required={settlement === 'receivable'}
            title={t('mobile.fa3.customer')}
            none="—"
            hint={t('mobile.fa3.customer_ph')}
            value={customer}
            onChange={(chosen) => set({ customer: chosen })}
            search={findCustomers}
          />
        </>
      )}
      <Field multiline label={t('mobile.fa3.note')} value={form.note} onChangeText={(note) => set({ note })} />
    </ActForm>
  );
}

export default actScreen(Dispose);
