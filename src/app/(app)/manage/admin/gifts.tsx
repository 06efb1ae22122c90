/*
 * Shows the gift reasons together with the general gift settings, which are edited in the same
 * form. Two loads feed it: the reasons decide whether the page can be drawn at all, while the
 * settings go through toForm into the form record. Saving sends the settings only; reasons are
 * changed on their own screen, reached from the add button or by pressing a row. Without the
 * admin.config permission the page is read-only and its save button just closes it.
 */
import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ErrorLine } from '@/ui/errorLine';
import { ChoiceChips, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { AddButton } from '@/ui/listKit';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { giftAccount, limitLabel, limitOf, limitText } from '@/workspaces/admin/giftRules';
import {
  fetchGiftReasons,
  fetchGiftSettings,
  type GiftReason,
  type GiftSettings,
  saveGiftSettings,
} from '@/workspaces/admin/gifts';
import { giftReasonLabel } from '@/workspaces/pos/lists';

/**
 * The limit is the one field that changes shape: it is text while being edited, so unfinished
 * input can be held, and limitOf converts it back on save.
 */
const toForm = (settings: GiftSettings) => ({ ...settings, order_limit: limitText(settings.order_limit) });
/**
 * Goes through toForm so that the starting values have the same shape as loaded ones, including a
 * text limit in place of null.
 */
const START = toForm({
  vat_on_gift: false,
  vat_base: 'cost',
  print_value: false,
  purchase_market_value: false,
  order_limit: null,
  over_limit: 'approve',
});

export default function GiftSettingsScreen() {
  const { t } = useTranslation();
  const close = useClose('/manage/admin');
  // Governs the whole page: without it the add button is missing, rows don't open, the controls
  // are disabled and save sends nothing.
  const may = useAuthStore((session) => hasPerm(session.claims, 'admin.config'));
  // The reasons get a name of their own, and the rest of the result stays in list so that its
  // error and reload remain at hand.
  const { data: reasons, ...list } = useFresh(() => fetchGiftReasons());
  const record = useForm(fetchGiftSettings, toForm, START);
  const { form, set } = record;
  // Time of the last successful save, where 0 means that no confirmation is showing. A timestamp
  // rather than a flag lets a second save change the value and so restart the countdown below.
  const [savedAt, setSavedAt] = useState(0);
  // Puts the button label back after 2.5 seconds. With saves at 1000 ms and 2000 ms, the cleanup
  // cancels the first timer and the label changes back at about 4500 ms instead of 3500 ms.
  useEffect(() => {
    if (savedAt === 0) return;
    const timer = setTimeout(() => setSavedAt(0), 2500);
    // Also runs on unmount, so no timer is left to set state on a closed screen.
    return () => clearTimeout(timer);
  }, [savedAt]);

  // Has to stay below the hooks, because React needs the same hooks to run on each render. Once
  // reasons are present, a list error appears as a line inside the form and the page stays usable.
  // An empty array passes this test and is drawn as a dash.
  if (!reasons) return <PageState error={list.error} onRetry={list.reload} />;

  const save = () => {
    // Comes before the number check, so a reader without the permission can leave whatever the
    // form holds.
    if (!may) return close();
    if (isBadMoney(form.order_limit)) return record.refuse(t('mobile.crm2.bad_number'));
    // The whole form is sent, with the limit converted back from text. In the follow-up the
    // server's answer is stored before the reset, so the form is not reset against the settings
    // loaded earlier; the timestamp then switches the button label to its saved text.
    return record.act(
      'save',
      () => saveGiftSettings({ ...form, order_limit: limitOf(form.order_limit) }),
      (answer) => {
        record.setData(answer);
        record.reset();
        setSavedAt(Date.now());
      },
    );
  };
  return (
    <FormScreen
      saveLabel={savedAt ? t('mobile.admin_extra.saved') : t('mobile.admin_extra.save')}
      onSave={save}
      record={record}
    >
      {may && <AddButton label={t('mobile.admin_extra.gift_add_reason')} to="/manage/admin/gift-reason" />}
      <Text style={kit.muted}>{t('mobile.admin_extra.gift_subtitle')}</Text>
      {list.error && <ErrorLine text={list.error} />}
      <FormSection
        icon="gift-outline"
        title={t('mobile.admin_extra.gift_reasons')}
        subtitle={t('mobile.admin_extra.gift_reasons_hint')}
      >
        {reasons.length === 0 && <Text style={kit.text}>—</Text>}
        {reasons.map((reason, i) => (
          <Reason key={reason.id} reason={reason} first={i === 0} may={may} />
        ))}
      </FormSection>
      <FormSection icon="tune-variant" title={t('mobile.admin_extra.gift_options')}>
        <ToggleRow
          title={t('mobile.admin_extra.gift_vat_on_gift')}
          subtitle={t('mobile.admin_extra.gift_vat_on_gift_hint')}
          value={form.vat_on_gift}
          onChange={(vat_on_gift) => set({ vat_on_gift })}
          disabled={!may}
        />
        {form.vat_on_gift && (
          <ChoiceChips
            label={t('mobile.admin_extra.gift_vat_base')}
            options={['cost', 'list'] as const}
            selected={form.vat_base}
            onSelect={(vat_base) => set({ vat_base })}
            labelOf={(base) => t(`mobile.admin_extra.gift_vat_base_${base}`)}
            disabled={!may}
          />
        )}
        <ToggleRow
          title={t('mobile.admin_extra.gift_print_value')}
          subtitle={t('mobile.admin_extra.gift_print_value_hint')}
          value={form.print_value}
          onChange={(print_value) => set({ print_value })}
          disabled={!may}
        />
        <ToggleRow
          title={t('mobile.admin_extra.gift_purchase_market')}
          subtitle={t('mobile.admin_extra.gift_purchase_market_hint')}
          value={form.purchase_market_value}
          onChange={(purchase_market_value) => set({ purchase_market_value })}
          disabled={!may}
        />
        <MoneyField
          label={t('mobile.admin_extra.gift_order_limit')}
          placeholder="—"
          value={form.order_limit}
          onChange={(order_limit) => set({ order_limit })}
          editable={may}
        />
        <ChoiceChips
          label={t('mobile.admin_extra.gift_over_limit')}
          options={['approve', 'block'] as const}
          selected={form.over_limit}
          onSelect={(over_limit) => set({ over_limit })}
          labelOf={(rule) => t(`mobile.admin_extra.gift_over_${rule}`)}
          disabled={!may}
        />
        <Text style={kit.muted}>{t('mobile.admin_extra.gift_perms_hint')}</Text>
      </FormSection>
    </FormScreen>
  );
}

/**
 * Draws one reason with its account, limit and state. When giftAccount gives an empty result, the
 * row shows the same fallback label that the reason form uses for a null account.
 */
function Reason({ reason, first, may }: { reason: GiftReason; first: boolean; may: boolean }) {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  // The id travels as a route parameter, which is what puts the reason screen into edit mode; the
  // add button goes to the same path without it.
  const open = () => router.navigate({ pathname: '/manage/admin/gift-reason', params: { id: reason.id } });
  // An undefined handler leaves the row without a press action for users who may not edit. The
  // divider is skipped on the first row, so lines appear only between rows.
  return (
    <Tap onPress={may ? open : undefined} style={[s.row, !first && kit.divided]}>
      <View style={kit.fill}>
        <Text style={kit.strong}>{giftReasonLabel(reason, i18n.language)}</Text>
        <Text style={kit.muted}>
          {`${giftAccount(reason) || t('mobile.admin_extra.gift_account_cogs')} · ${t('mobile.admin_extra.gift_limit')}: ${limitLabel(reason.cost_limit)}`}
        </Text>
      </View>
      <Pill
        label={reason.active ? t('mobile.admin_extra.active') : t('mobile.admin_extra.inactive')}
        tone={reason.active ? 'green' : 'grey'}
      />
    </Tap>
  );
}

const s = StyleSheet.create({ row: { ...kit.row, minHeight: 56, paddingVertical: 8 } });
