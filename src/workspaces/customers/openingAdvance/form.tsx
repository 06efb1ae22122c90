import { useRouter } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ApiError, isRefusal } from '@/core/api';
import { ToldError, UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { i18n } from '@/i18n/i18n';
import { Button } from '@/ui/button';
import { DateField } from '@/ui/dateField';
import { ask, tell } from '@/ui/dialog';
import { FieldBox } from '@/ui/fieldBox';
import { Field, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TextSheet } from '@/ui/textSheet';
import { TINT } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useClose, useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import {
  deleteOpeningAdvance,
  fetchOpeningAdvance,
  type OpeningAdvanceInput,
  type OpeningAdvancePreview,
  postOpeningAdvance,
  previewOpeningAdvance,
  reverseOpeningAdvance,
  saveOpeningAdvance,
} from '../accounts';
import { CustomerSearchSheet } from '../customerSearchSheet';
import { fetchCustomerProfile } from '../customers';
import { custErr } from '../errors';
import { CheckCard, FiguresCard, HistoryCard, toldText } from './cards';
import { type AdvanceForm, aavTone, advanceBody, advanceForm, isComplete, newAdvance } from './rules';

function failure(e: unknown, action?: string) {
  if (e instanceof ApiError && e.status === 404 && !e.code) return i18n.t('mobile.cust3.oa.gone');
  const isEarlier = e instanceof UnsureError && e.reason === 'earlier';
  // Reversed with another reason before: there is nothing left to reverse.
  return action === 'reverse' && isEarlier ? i18n.t('mobile.common.booked.there') : custErr(e, 'mobile.cust3.oa.err');
}

/** Money that a customer had paid before the company used the system: a new document, or the one with this id. */
export const OpeningAdvanceForm = ({ id }: { id?: string }) => <Document key={id} id={id === 'new' ? undefined : id} />;

/** For whom a new document is begun. */
function useFirstCustomer(isNew: boolean): AdvanceForm['customer'] {
  const { customer: id } = useParams<{ customer?: string }>();
  const { data } = useFresh(isNew && id ? () => fetchCustomerProfile(id) : null, { question: id, focus: false });
  return (
    data && {
      id: data.id,
      name: data.name || data.phone || '—',
      no: data.doc_no,
      balance: data.financial_summary.current_balance,
    }
  );
}

function Document({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose('/manage/customers/opening-advances');
  const leave = useLeave();
  const may = useAuthStore((session) => hasPerm(session.claims, 'customers.opening_advance'));
  const first = useFirstCustomer(!id);
  const record = useForm(id ? () => fetchOpeningAdvance(id) : null, advanceForm, newAdvance(), {
    errorText: failure,
    terms: (doc) => [advanceForm(doc), doc.applied],
  });
  const { data: doc, refuse } = record;
  const editable = may && (!doc || doc.status === 'draft');
  const filled = doc && !editable ? advanceForm(doc) : record.form; // what was typed is no part of a posted one
  const form = filled.customer ? filled : { ...filled, customer: first };
  const now = useToday();
  const checking = useAction(failure);
  const [preview, setPreview] = useState<OpeningAdvancePreview | null>(null);
  const [success, setSuccess] = useState<string | null>(null);
  const [open, setOpen] = useState<'customer' | 'reason' | null>(null);

  const title = id ? `${t('mobile.cust3.oa.doc_title')} ${doc?.doc_no ?? ''}` : t('mobile.cust3.oa.new');
  const headerBackTitle = t('mobile.common.back'); // short, to leave the title its room
  useHeader({ title, headerBackTitle });
  if (record.missing) return <PageState error={record.error} onRetry={() => record.reload()} />;
  const complete = isComplete(form);
  const set = (change: Partial<AdvanceForm>) => {
    record.set(change);
    if (!('customer' in change || 'date' in change || 'amount' in change)) return;
    setPreview(null); // it was about other figures
    setSuccess(null);
  };
  /** Only the newest action has something to say. */
  const begin = () => {
    setSuccess(null);
    checking.setError(null);
    refuse(null);
  };

  const check = () => {
    begin();
    return checking.run('check', async () => {
      const answer = await previewOpeningAdvance(advanceBody(form));
      setPreview(answer);
      if (!answer.ok) throw new Error(answer.errors.map(toldText).join('; '));
      setSuccess(t('mobile.cust3.oa.check_ok'));
    });
  };
  const create = (input: OpeningAdvanceInput, andPost: boolean) =>
    record.act(
      'save',
      async () => {
        const saved = await saveOpeningAdvance(null, { input, andPost });
        if (!saved) throw new Error(t('mobile.cust3.oa.already_loaded'));
        // Its page then shows that it is a draft.
        if (andPost && saved.status === 'draft')
          await postOpeningAdvance(saved.id).catch((e) => tell(t('mobile.cust3.oa.save_post'), failure(e)));
        return saved;
      },
      (saved) =>
        leave(() => router.replace({ pathname: '/manage/customers/opening-advances/[id]', params: { id: saved.id } })),
    );
  const save = async (andPost: boolean) => {
    if (!complete) return;
    begin();
    const input = advanceBody(form);
    if (!id) return create(input, andPost);
    await record.act(
      'save',
      async () => {
        const saved = await saveOpeningAdvance(id, { input, andPost }).catch(async (e) => {
          // The press before may have posted it, though its answer was lost.
          const isPosted = andPost && isRefusal(e) && (await postOpeningAdvance.settle(id));
          throw isPosted ? new ToldError(t('mobile.common.booked.there'), true) : e;
        });
        if (andPost) await postOpeningAdvance(id);
        return andPost ? { ...saved, status: 'posted' } : saved;
      },
      () => {
        record.reset();
        setPreview(null);
        setSuccess(t(andPost ? 'mobile.cust3.oa.posted_ok' : 'mobile.cust3.oa.saved'));
      },
    );
  };
  const reverse = async (reason: string) => {
    setOpen(null);
    begin();
    if (!id) return;
    await record.act(
      'reverse',
      () => reverseOpeningAdvance({ id, reason }),
      () => setSuccess(t('mobile.cust3.oa.reversed_ok')),
    );
  };
  const remove = async (id: string) => {
    const [question, message] = [t('mobile.cust3.oa.delete_draft'), t('mobile.cust3.oa.delete_q')];
    if (!(await ask({ title: question, message, yes: t('common.delete'), danger: true }))) return;
    begin();
    await record.act('delete', () => deleteOpeningAdvance(id), close);
  };

  const { customer } = form;
  const openCustomer = () => {
    if (customer) router.navigate({ pathname: '/manage/customers/[id]', params: { id: customer.id } });
  };
  const page = (
    <>
      <FormSection icon="cash-refund" title={title} subtitle={t('mobile.cust3.oa.explain')}>
        {doc && <Pill label={t(`mobile.cust3.oa.status_${doc.status}`)} tone={aavTone(doc.status)} />}
        <FieldBox
          name={t('mobile.cust3.oa.customer')}
          label={t('mobile.cust3.oa.customer')}
          required={editable}
          icon="account-outline"
          end={editable ? 'chevron-down' : 'chevron-right'}
          text={customer && [customer.name, customer.no].filter(Boolean).join(' · ')}
          placeholder={t('mobile.cust3.oa.pick_customer')}
          onPress={() => (editable ? setOpen('customer') : openCustomer())}
        />
        {editable && customer?.balance != null && (
          <Text style={kit.muted}>{t('mobile.cust3.oa.customer_balance', { v: money(customer.balance) })}</Text>
        )}
        <DateField
          sheet
          label={t('mobile.cust3.oa.date')}
          required={editable}
          max={now}
          disabled={!editable}
          value={form.date || now}
          onChange={(date) => set({ date })}
        />
        <MoneyField
          label={t('mobile.cust3.oa.amount')}
          required={editable}
          comma="first"
          placeholder="0.00"
          editable={editable}
          value={form.amount}
          onChange={(amount) => set({ amount })}
        />
        <Field
          label={t('mobile.cust3.oa.note')}
          multiline
          placeholder={editable ? t('mobile.cust3.oa.note_ph') : undefined}
          editable={editable}
          value={form.note}
          onChangeText={(note) => set({ note })}
        />
        <Field
          label={t('mobile.cust3.oa.reference')}
          placeholder={editable ? t('mobile.cust3.oa.reference_ph') : undefined}
          editable={editable}
          value={form.reference}
          onChangeText={(reference) => set({ reference })}
        />
        <Field
          label={t('mobile.cust3.oa.external_ref')}
          autoCapitalize="none"
          autoCorrect={false}
          editable={editable}
          value={form.external}
          onChangeText={(external) => set({ external })}
        />
      </FormSection>
      {preview && <CheckCard preview={preview} />}
      {doc && doc.status !== 'draft' && <FiguresCard doc={doc} />}
      {doc && <HistoryCard doc={doc} />}
      {success && <Success>{success}</Success>}
    </>
  );
  if (!editable) {
    return (
      <PageScroll error={record.refusal ?? record.error}>
        {page}
        {may && doc?.status === 'posted' && (
          <Button
            label={t('mobile.cust3.oa.reverse')}
            icon="undo-variant"
            look="line"
            tone="red"
            size="l"
            busy={record.busy !== null}
            onPress={() => setOpen('reason')}
          />
        )}
        <TextSheet
          visible={open === 'reason'}
          title={t('mobile.cust3.oa.reverse')}
          placeholder={t('mobile.cust3.oa.reverse_reason')}
          confirm={t('mobile.cust3.oa.reverse')}
          danger
          onSubmit={reverse}
          onClose={() => setOpen(null)}
          max={500}
        />
      </PageScroll>
    );
  }
  return (
    <FormScreen
      saveLabel={t('mobile.cust3.oa.save_post')}
      onSave={() => save(true)}
      record={record}
      disabled={!complete || checking.busy !== null}
      secondaryLabel={t('mobile.cust3.oa.save_draft')}
      onSecondary={() => save(false)}
      error={checking.error}
      onDelete={id ? () => remove(id) : undefined}
      deleteLabel={t('mobile.cust3.oa.delete_draft')}
    >
      {page}
      <Button
        label={t('mobile.cust3.oa.check')}
        icon="check-all"
        look="soft"
        size="l"
        disabled={!complete}
        busy={checking.busy !== null}
        onPress={check}
      />
      <CustomerSearchSheet
        visible={open === 'customer'}
        onPick={({ id, name, phone, doc_no, current_balance }) => {
          set({ customer: { id, name: name || phone || '—', no: doc_no, balance: current_balance } });
          setOpen(null);
        }}
        onClose={() => setOpen(null)}
      />
    </FormScreen>
  );
}

const Success = ({ children }: { children: ReactNode }) => (
  <Text style={[kit.strong, { color: TINT.green.fg }]} accessibilityLiveRegion="polite">
    {children}
  </Text>
);
