import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { detailOf } from '@/ui/errors';
import { FormScreen } from '@/ui/formScreen';
import { RecordPage } from '@/ui/recordPage';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import type { Promotion } from '@/workspaces/pos/till';
import { useApiErrorText } from '@/workspaces/sales/errors';
import { BLANK, canSave, fromExisting, isWrongWindow, toPayload } from './formRules';
import { MainSection, RuleSection, WindowSection } from './formSections';
import { usePromoLookups } from './lookups';
import { fetchPromotion, savePromotion, toInput } from './promotions';

/** A new promotion, or the one with this id. Who may not write sees it locked. */
export function PromotionForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/sales/promotions');
  const mayWrite = useAuthStore((session) => hasPerm(session.claims, 'catalog.write'));
  const apiErrorText = useApiErrorText();
  const lookups = usePromoLookups();
  const record = useForm(id ? () => fetchPromotion(id) : null, fromExisting, BLANK, {
    errorText: (e) =>
      detailOf(e).code === 'coupon_code_exists' ? t('mobile.sales2.promo.err_code_exists') : apiErrorText(e),
  });
  const { data: stored, form, set, act } = record;

  const save = () => act('save', () => savePromotion(id, toPayload(form)), close);
  const toggleActive = async ({ name, active }: Promotion) => {
    const stop = {
      title: t('mobile.sales2.promo.stop_q', { name }),
      message: t('mobile.sales2.promo.stop_body'),
      yes: t('mobile.sales2.promo.stop'),
      danger: true,
    };
    if (!active || (await ask(stop)))
      await act('toggle', (now) => savePromotion(id, { ...toInput(now), active: !active }), close);
  };
  const running = stored?.active;
  const sections = (
    <>
      <MainSection form={form} set={set} />
      <RuleSection form={form} set={set} lookups={lookups} />
      <WindowSection form={form} set={set} />
    </>
  );
  if (!mayWrite) {
    return <RecordPage record={record}>{() => <Sending value>{sections}</Sending>}</RecordPage>;
  }
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      disabled={!canSave(form)}
      error={record.refusal ?? (isWrongWindow(form) ? t('mobile.sales2.promo.err_range') : null)}
      onDelete={stored ? () => toggleActive(stored) : undefined}
      deleteLabel={t(running ? 'mobile.sales2.promo.stop' : 'mobile.sales2.promo.restart')}
      deleteIcon={running ? 'pause-circle-outline' : 'play-circle-outline'}
      deleteTone={running ? 'red' : 'purple'}
    >
      {sections}
    </FormScreen>
  );
}
