/*
 * Adds a gift reason or edits an existing one, depending on whether the route carries an id. With
 * an id, fetchReason supplies the record and toForm turns it into form fields; without one the
 * form starts from EMPTY. On save the form is checked, mapped back to the server's shape and
 * passed to saveGiftReason through the shared record, with close as the follow-up.
 */
import { useTranslation } from 'react-i18next';
import { fetchPostableAccounts } from '@/core/company/ledgerAccounts';
import { ToldError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { errorIn } from '@/ui/errors';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney } from '@/ui/numbers';
import { withOwn } from '@/ui/picker';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { giftAccount, limitOf, limitText } from '@/workspaces/admin/giftRules';
import { fetchGiftReasons, type GiftReason, saveGiftReason } from '@/workspaces/admin/gifts';

/**
 * Nullable names become '' because text inputs need a string; save turns blanks back into null.
 * The account stays nullable, since null is itself one of the choices in the account list.
 */
const toForm = (reason: GiftReason) => ({
  name: reason.name,
  name_ru: reason.name_ru ?? '',
  name_en: reason.name_en ?? '',
  account: reason.account_id,
  limit: limitText(reason.cost_limit),
  active: reason.active,
});
/**
 * The cast widens account to the type toForm returns; a bare null would be inferred as null alone
 * and reject a chosen id.
 */
const EMPTY = { name: '', name_ru: '', name_en: '', account: null as string | null, limit: '', active: true };
const giftError = errorIn('mobile.admin_extra.gift_err');

/**
 * Searches the full list for the id. A missing reason raises a ToldError with translated text, so
 * toForm is not handed undefined. The text comes from the i18n instance because hooks can't be
 * used outside a component.
 */
async function fetchReason(id: string) {
  const reason = (await fetchGiftReasons()).find((one) => one.id === id);
  if (!reason) throw new ToldError(i18n.t('mobile.admin_extra.gift_err.not_found'));
  return reason;
}

export default function GiftReasonScreen() {
  const { id } = useParams<{ id?: string }>();
  // The key remounts the form when the id changes, so values typed for one reason don't carry over
  // to another.
  return <Reason key={id} id={id} />;
}

function Reason({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/admin/gifts');
  useHeader({ title: id ? t('mobile.admin_extra.gift_edit_reason') : t('mobile.admin_extra.gift_add_reason') });
  const accounts = useFresh(fetchPostableAccounts, { focus: false });
  const record = useForm(id ? () => fetchReason(id) : null, toForm, EMPTY, { errorText: giftError });
  const { data: reason, form, set } = record;

  // Checks run in order and the first failure ends the save before a request is made. The name is
  // tested after trimming, so three spaces count as missing.
  const save = () => {
    if (!form.name.trim()) return record.refuse(t('mobile.admin_extra.gift_err_name'));
    if (isBadMoney(form.limit)) return record.refuse(t('mobile.crm2.bad_number'));
    // A name_ru of two spaces is sent as null, while ' Promo ' in name is sent as 'Promo'.
    const body = {
      name: form.name.trim(),
      name_ru: form.name_ru.trim() || null,
      name_en: form.name_en.trim() || null,
      account_id: form.account,
      cost_limit: limitOf(form.limit),
      active: form.active,
    };
    return record.act('save', () => saveGiftReason(id, body), close);
  };
  // Stands for a null account, both as the placeholder and as the first option, so picking it sets
  // the form back to null.
  const usual = t('mobile.admin_extra.gift_account_cogs');
  // Empty until the accounts arrive. Code '10' with name 'Stock' is shown as '10 Stock'.
  const options = (accounts.data ?? []).map(({ id, code, name }) => ({ id, label: `${code} ${name}` }));
  return (
    <FormScreen saveLabel={t('mobile.admin_extra.save')} onSave={save} record={record}>
      <FormSection icon="gift-outline" title={t('mobile.admin_extra.gift_reason')}>
        {(['name', 'name_ru', 'name_en'] as const).map((field) => (
          <Field
            key={field}
            required={field === 'name'}
            label={t(`mobile.admin_extra.gift_${field === 'name' ? 'name_az' : field}`)}
            maxLength={120}
            value={form[field]}
            onChangeText={(text) => set({ [field]: text })}
          />
        ))}
        <ListField
          list={accounts}
          captioned
          title={t('mobile.admin_extra.gift_account')}
          icon="book-open-variant"
          placeholder={usual}
          options={withOwn([{ id: null, label: usual }, ...options], reason?.account_id, reason && giftAccount(reason))}
          selectedId={form.account}
          onSelect={(account) => set({ account })}
        />
        <MoneyField
          label={t('mobile.admin_extra.gift_limit')}
          placeholder="—"
          value={form.limit}
          onChange={(limit) => set({ limit })}
        />
        <ToggleRow title={t('mobile.admin_extra.active')} value={form.active} onChange={(active) => set({ active })} />
      </FormSection>
    </FormScreen>
  );
}
