import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { ToldError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen, Locked } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import {
  fetchRestaurants,
  QR_ORDERING_MODES,
  RESTAURANT_TYPES,
  saveRestaurant,
} from '@/workspaces/restaurant/restaurants';
import {
  modesOf,
  NEW_RESTAURANT,
  ORDER_MODES,
  restaurantBody,
  settingsFault,
  settingsOf,
  withMode,
} from '@/workspaces/restaurant/settings';
import { modeText } from '@/workspaces/restaurant/texts';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

async function fetchRestaurant(id: string) {
  const found = (await fetchRestaurants()).find((one) => one.id === id);
  if (!found) throw new ToldError(i18n.t('mobile.rest2.errors.restaurant_not_found'));
  return found;
}

export default function RestaurantScreen() {
  const { id = 'new' } = useParams();
  return <RestaurantForm key={id} id={id === 'new' ? null : id} />;
}

/** How a restaurant works: its day, its kinds of orders, and what guests may order by themselves. */
function RestaurantForm({ id }: { id: string | null }) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose('/restaurant/restaurants');
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.settings.manage'));
  const { reload: reloadAll } = useRestaurant();
  const record = useForm(id ? () => fetchRestaurant(id) : null, settingsOf, settingsOf(NEW_RESTAURANT), {
    errorText: restErr,
  });
  const { form, set, refuse, act } = record;
  useHeader({ title: id ? form.name || t('mobile.rest2.adm.edit') : t('mobile.rest2.adm.new') });

  const save = () => {
    const fault = settingsFault(form);
    if (fault) return refuse(t(fault));
    return act(
      'save',
      (now) => saveRestaurant(id, restaurantBody(now, form)),
      () => {
        reloadAll(); // the screens behind this one choose from them
        close();
      },
    );
  };
  const modes = modesOf(form.order_modes);
  return (
    <FormScreen record={record} saveLabel={t('mobile.rest2.save')} onSave={save} readOnly={!manages}>
      {id && (
        <MenuGroup>
          <MenuRow
            first
            icon="table-chair"
            tint="orange"
            title={t('mobile.rest2.adm.floor')}
            subtitle={t('mobile.rest2.adm.floor_sub')}
            subLines={2}
            onPress={() => router.navigate({ pathname: '/restaurant/floor/[id]', params: { id } })}
          />
        </MenuGroup>
      )}
      <Locked on={!manages}>
        <FormSection icon="storefront-outline" title={t('mobile.rest2.adm.main')}>
          <Field
            required
            label={t('mobile.rest2.adm.code')}
            value={form.code}
            onChangeText={(code) => set({ code })}
            autoCapitalize="characters"
            autoCorrect={false}
            maxLength={20}
          />
          <Field
            required
            label={t('mobile.rest2.adm.name')}
            value={form.name}
            onChangeText={(name) => set({ name })}
            maxLength={200}
          />
          <SelectField
            captioned
            title={t('mobile.rest2.adm.type_label')}
            options={RESTAURANT_TYPES.map((code) => ({ id: code, label: codeText('mobile.rest2.adm.type.', code) }))}
            selectedId={form.restaurant_type}
            onSelect={(type) => type && set({ restaurant_type: type })}
          />
          <Field
            label={t('mobile.rest2.adm.currency')}
            value={form.currency_code}
            onChangeText={(currency_code) => set({ currency_code })}
            autoCapitalize="characters"
            autoCorrect={false}
          />
          <Field
            label={t('mobile.rest2.adm.cutoff')}
            helper={t('mobile.rest2.adm.cutoff_help')}
            value={form.cutoff}
            onChangeText={(cutoff) => set({ cutoff })}
            placeholder="06:00"
            keyboardType="numbers-and-punctuation"
          />
          <DecimalField
            minus // so that it is refused, not dropped
            keyboardType="decimal-pad"
            label={t('mobile.rest2.adm.service')}
            value={form.service}
            onChange={(service) => set({ service })}
          />
        </FormSection>
        <FormSection icon="silverware-variant" title={t('mobile.rest2.adm.order_modes')}>
          {ORDER_MODES.map((mode) => (
            <ToggleRow
              key={mode}
              title={modeText(mode)}
              value={modes.includes(mode)}
              onChange={(on) => set(({ order_modes }) => ({ order_modes: withMode(order_modes, mode, on) }))}
            />
          ))}
        </FormSection>
        <FormSection icon="qrcode" title={t('mobile.rest2.adm.qr_section')}>
          <ChoiceChips
            label={t('mobile.rest2.adm.qr_mode')}
            options={QR_ORDERING_MODES}
            selected={QR_ORDERING_MODES.find((mode) => mode === form.qr_ordering_mode)}
            onSelect={(mode) => set({ qr_ordering_mode: mode })}
            labelOf={(mode) => codeText('mobile.rest2.adm.qr.', mode)}
          />
          <ToggleRow
            title={t('mobile.rest2.adm.qr_trust')}
            value={form.qr_trust_onsite_network}
            onChange={(on) => set({ qr_trust_onsite_network: on })}
          />
          <ToggleRow
            title={t('mobile.rest2.adm.qr_otp')}
            value={form.qr_require_otp}
            onChange={(on) => set({ qr_require_otp: on })}
          />
        </FormSection>
      </Locked>
    </FormScreen>
  );
}
