import { useTranslation } from 'react-i18next';
import { fetchPostableAccounts } from '@/core/company/ledgerAccounts';
import { i18n } from '@/i18n/i18n';
import { errorIn, errorText } from '@/ui/errors';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { SelectField, withOwn } from '@/ui/picker';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { giftAccount, limitOf, limitText } from '@/workspaces/admin/giftRules';
import { fetchGiftReasons, type GiftReason, saveGiftReason } from '@/workspaces/admin/gifts';

const toForm = (reason: GiftReason) => ({
  name: reason.name,
  name_ru: reason.name_ru ?? '',
  name_en: reason.name_en ?? '',
  account: reason.account_id,
  limit: limitText(reason.cost_limit),
  active: reason.active,
});
const EMPTY = { name: '', name_ru: '', name_en: '', account: null as string | null, limit: '', active: true };
const saveError = errorIn('mobile.admin_extra.gift_err');

const ONCE = { focus: false };
class Gone extends Error {}

export default function GiftReasonScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id?: string }>();
  const close = useClose('/manage/admin/gifts');
  useHeader({ title: id ? t('mobile.admin_extra.gift_edit_reason') : t('mobile.admin_extra.gift_add_reason') });
  const accounts = useFresh(fetchPostableAccounts, ONCE);
  const load = async () => {
    const reason = (await fetchGiftReasons()).find((one) => one.id === id);
    if (!reason) throw new Gone();
    return reason;
  };
  const loaded = useFresh(id ? load : null, {
    ...ONCE,
    errorText: (e) => (e instanceof Gone ? i18n.t('mobile.admin_extra.gift_err.not_found') : errorText(e)),
  });
  const reason = loaded.data;
  const { form, set } = useFill(reason, toForm, EMPTY);
  const { busy, error, setError, run } = useAction(saveError);
  useStay(busy !== null);
  if (id && !reason) return <PageState error={loaded.error} onRetry={loaded.reload} />;

  const off = busy !== null;
  const save = () => {
    if (!form.name.trim()) return setError(t('mobile.admin_extra.gift_err_name'));
    if (isBadMoney(form.limit)) return setError(t('mobile.crm2.bad_number'));
    return run('save', async () => {
      await saveGiftReason(id, {
        name: form.name.trim(),
        name_ru: form.name_ru.trim() || null,
        name_en: form.name_en.trim() || null,
        account_id: form.account,
        cost_limit: limitOf(form.limit),
        active: form.active,
      });
      close();
    });
  };
  const usual = t('mobile.admin_extra.gift_account_cogs');
  const options = (accounts.data ?? []).map(({ id, code, name }) => ({ id, label: `${code} ${name}` }));
  return (
    <FormScreen saveLabel={t('mobile.admin_extra.save')} onSave={save} saving={off} error={error}>
      <FormSection icon="gift-outline" title={t('mobile.admin_extra.gift_reason')}>
        {(['name', 'name_ru', 'name_en'] as const).map((field) => (
          <Field
            key={field}
            required={field === 'name'}
            label={t(`mobile.admin_extra.gift_${field === 'name' ? 'name_az' : field}`)}
            maxLength={120}
            value={form[field]}
            onChangeText={(text) => set({ [field]: text })}
            editable={!off}
          />
        ))}
        <SelectField
          captioned
          title={t('mobile.admin_extra.gift_account')}
          icon="book-open-variant"
          placeholder={usual}
          options={withOwn([{ id: null, label: usual }, ...options], reason?.account_id, reason && giftAccount(reason))}
          selectedId={form.account}
          onSelect={(account) => set({ account })}
          disabled={off}
        />
        <MoneyField
          label={t('mobile.admin_extra.gift_limit')}
          placeholder="—"
          value={form.limit}
          onChange={(limit) => set({ limit })}
          editable={!off}
        />
        <ToggleRow
          title={t('mobile.admin_extra.active')}
          value={form.active}
          onChange={(active) => set({ active })}
          disabled={off}
        />
      </FormSection>
    </FormScreen>
  );
}
