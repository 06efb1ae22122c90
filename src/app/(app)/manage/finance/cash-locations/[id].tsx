import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import {
  CASH_KINDS,
  type CashKind,
  deactivateCashLocation,
  deleteCashLocation,
  fetchCashLocations,
  type MoneyNode,
  PER_SHOP_KINDS,
  saveCashLocation,
} from '@/core/company/moneyPlaces';
import { fetchPlaces } from '@/core/company/places';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ask, tell } from '@/ui/dialog';
import { errorIn } from '@/ui/errors';
import { ChoiceChips, Field, FieldLabel, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { fromList } from '@/ui/listRecordForm';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { currencyCode, refusal } from '@/workspaces/finance/place/rules';

const placeErr = errorIn('mobile.fin2.cl.err', 'mobile.fin2.err');

type Form = { kind: CashKind; name: string; shop: string | null; currency: string };
const EMPTY: Form = { kind: 'bank', name: '', shop: null, currency: 'AZN' };
const toForm = ({ kind, name, shop_location_id, currency_code }: MoneyNode): Form => ({
  kind,
  name,
  shop: shop_location_id,
  currency: currency_code || 'AZN',
});

export default function CashLocationScreen() {
  const { id } = useParams<{ id?: string }>();
  return <PlaceForm key={id} id={id === 'new' ? undefined : id} />;
}

function PlaceForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/finance/cash-locations');
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'cash.write'));
  const record = useForm(id ? () => fromList(fetchCashLocations(true), id) : null, toForm, EMPTY, {
    errorText: placeErr,
  });
  const { data: place, form, set, act } = record;
  const shops = useFresh(fetchPlaces, { focus: false });
  useHeader({ title: t(id ? 'mobile.fin2.cl.edit_title' : 'mobile.fin2.cl.add') });
  const { kind, name, shop, currency } = form;
  const ofShop = PER_SHOP_KINDS.includes(kind);

  const save = () => {
    const body = { kind, name: name.trim(), shop_location_id: ofShop ? shop : null, currency_code: currency };
    return act('save', () => saveCashLocation(id ?? null, body), close);
  };
  const deactivate = (id: string) =>
    act(
      'deactivate',
      () => deactivateCashLocation(id).then(() => null, refusal('balance_not_zero')),
      (refused) => {
        if (refused) {
          const balance = money(refused.balance as string);
          return tell(t('mobile.fin2.cl.blocked_title'), t('mobile.fin2.cl.blocked_balance', { balance }));
        }
        tell(t('mobile.fin2.cl.deactivated'));
        close();
      },
    );
  const remove = async ({ id, name, active }: MoneyNode) => {
    const sure = await ask({
      title: t('mobile.fin2.cl.delete_title'),
      message: t('mobile.fin2.cl.delete_confirm', { name }),
      yes: t('common.delete'),
      no: t('mobile.fin2.back'),
      danger: true,
    });
    if (!sure) return;
    let used: number | null = null;
    await act(
      'delete',
      () => deleteCashLocation(id).then(() => null, refusal('in_use')),
      (refused) => {
        if (refused) {
          used = Number(refused.adjustment_count ?? 0);
          return;
        }
        tell(t('mobile.fin2.cl.deleted'));
        close();
      },
    );
    if (used === null) return;
    const title = t('mobile.fin2.cl.blocked_title');
    const message = t('mobile.fin2.cl.blocked_explainer', { name, count: used });
    if (!active) return tell(title, message);
    const instead = { yes: t('mobile.fin2.cl.deactivate_instead'), no: t('common.close'), danger: true };
    if (await ask({ title, message, ...instead })) await deactivate(id);
  };

  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      disabled={!writes || !name.trim() || (ofShop && !shop) || currency.length !== 3}
      onDelete={place && writes ? () => remove(place) : undefined}
      deleteLabel={t('common.delete')}
    >
      <FormSection icon="safe" title={place?.name ?? t('mobile.fin2.cl.add')}>
        <FieldLabel>{t('mobile.fin2.cl.col_kind')}</FieldLabel>
        {id ? (
          <>
            <Text style={kit.text}>{codeText('mobile.fin2.cl.kind_', kind)}</Text>
            <Text style={kit.muted}>{t('mobile.fin2.cl.kind_immutable_hint')}</Text>
          </>
        ) : (
          <ChoiceChips
            options={CASH_KINDS}
            selected={kind}
            onSelect={(one) => set({ kind: one })}
            labelOf={(one) => t(`mobile.fin2.cl.kind_${one}`)}
          />
        )}
        <Field
          required
          label={t('mobile.fin2.cl.col_name')}
          value={name}
          onChangeText={(text) => set({ name: text })}
        />
        {ofShop && (
          <ListField
            list={shops}
            captioned
            required
            title={t('mobile.fin2.cl.col_shop')}
            icon="store-outline"
            placeholder="—"
            options={(shops.data ?? []).map((one) => ({ id: one.id, label: one.name }))}
            selectedId={shop ?? undefined}
            onSelect={(chosen) => set({ shop: chosen })}
          />
        )}
        <Field
          required
          label={t('mobile.fin2.cl.col_currency')}
          autoCapitalize="characters"
          autoCorrect={false}
          maxLength={3}
          value={currency}
          onChangeText={(text) => set({ currency: currencyCode(text) })}
        />
      </FormSection>
    </FormScreen>
  );
}
