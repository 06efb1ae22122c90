import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { detailOf } from '@/ui/errors';
import { FormScreen } from '@/ui/formScreen';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { useApiErrorText } from '@/workspaces/sales/errors';
import { BLANK, canSave, fromExisting, isWrongWindow, toPayload } from './formRules';
import { MainSection, RuleSection, WindowSection } from './formSections';
import { usePromoLookups } from './lookups';
import { fetchPromotion, type PromotionInput, savePromotion, toInput } from './promotions';

/** A new promotion, or the one with this id. Who may not write sees it locked. */
export function PromotionForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/sales/promotions');
  const mayWrite = useAuthStore((session) => hasPerm(session.claims, 'catalog.write'));
  const apiErrorText = useApiErrorText();
  const lookups = usePromoLookups();
  const { data: stored, error: loadError } = useFresh(id ? () => fetchPromotion(id) : null, {
    focus: false,
    errorText: apiErrorText,
  });
  const { form, set } = useFill(stored, fromExisting, BLANK);
  const { busy, error, run } = useAction((e) =>
    detailOf(e).code === 'coupon_code_exists' ? t('mobile.sales2.promo.err_code_exists') : apiErrorText(e),
  );
  if (id && !stored) return <PageState error={loadError} />;

  const save = (name: string, input: PromotionInput) =>
    run(name, async () => {
      await savePromotion(id, input);
      close();
    });
  const toggleActive = async () => {
    if (!stored) return;
    const { name, active } = stored;
    const stop = {
      title: t('mobile.sales2.promo.stop_q', { name }),
      message: t('mobile.sales2.promo.stop_body'),
      yes: t('mobile.sales2.promo.stop'),
      danger: true,
    };
    if (!active || (await ask(stop))) await save('toggle', { ...toInput(stored), active: !active });
  };

  const section = { form, set, locked: !mayWrite || busy !== null };
  const sections = (
    <>
      <MainSection {...section} />
      <RuleSection {...section} lookups={lookups} />
      <WindowSection {...section} />
    </>
  );
  if (!mayWrite) return <PageScroll>{sections}</PageScroll>;
  const running = stored?.active;
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={() => save('save', toPayload(form))}
      saving={busy === 'save'}
      disabled={!canSave(form)}
      error={error ?? (isWrongWindow(form) ? t('mobile.sales2.promo.err_range') : null)}
      onDelete={stored ? toggleActive : undefined}
      deleteLabel={t(running ? 'mobile.sales2.promo.stop' : 'mobile.sales2.promo.restart')}
      deleteIcon={running ? 'pause-circle-outline' : 'play-circle-outline'}
      deleteTone={running ? 'red' : 'purple'}
    >
      {sections}
    </FormScreen>
  );
}
