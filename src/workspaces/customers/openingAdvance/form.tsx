import { useRouter } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ReasonSheet } from '@/ui/cards';
import { ask } from '@/ui/dialog';
import { DateField } from '@/ui/docDate';
import { ErrorLine } from '@/ui/errorLine';
import { FieldBox } from '@/ui/fieldBox';
import { Field, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useClose, useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import {
  createOpeningAdvance,
  deleteOpeningAdvance,
  fetchOpeningAdvance,
  type OpeningAdvance,
  type OpeningAdvanceInput,
  type OpeningAdvancePreview,
  postOpeningAdvance,
  previewOpeningAdvance,
  reverseOpeningAdvance,
  updateOpeningAdvance,
} from '../accounts';
import { CustomerSearchSheet } from '../customerSearchSheet';
import { fetchCustomerProfile } from '../customers';
import { custErr } from '../errors';
import { CheckCard, FiguresCard, HistoryCard, toldText } from './cards';
import { type AdvanceForm, aavTone, advanceBody, advanceForm, isComplete, newAdvance } from './rules';

const failure = (e: unknown) => custErr(e, 'mobile.cust3.oa.err');
const content = (body: OpeningAdvanceInput) => JSON.stringify({ ...body, amount: numberOf(body.amount) });

/** Money that a customer had paid before the company used the system: a new document, or the one with this id. */
export function OpeningAdvanceForm({ id }: { id?: string }) {
  return !id || id === 'new' ? <NewAdvance /> : <StoredAdvance id={id} />;
}

function NewAdvance() {
  const { customer: id } = useParams<{ customer?: string }>();
  const { data } = useFresh(id ? () => fetchCustomerProfile(id) : null, { question: id, focus: false });
  const customer = data && {
    id: data.id,
    name: data.name || data.phone || '—',
    no: data.doc_no,
    balance: data.financial_summary.current_balance,
  };
  return <Document doc={null} customer={customer} onChange={() => {}} />;
}

function StoredAdvance({ id }: { id: string }) {
  const { data, error, reload, setData } = useFresh(() => fetchOpeningAdvance(id), {
    question: id,
    focus: false,
    errorText: failure,
  });
  if (!data) return <PageState error={error} onRetry={() => reload()} />;
  return <Document doc={data} customer={null} onChange={setData} />;
}

type Props = {
  doc: OpeningAdvance | null;
  /** For whom a new document is begun. */
  customer: AdvanceForm['customer'];
  onChange: (doc: OpeningAdvance) => void;
};

function Document({ doc, customer: first, onChange }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose('/manage/customers/opening-advances');
  const leave = useLeave();
  const may = useAuthStore((session) => hasPerm(session.claims, 'customers.opening_advance'));
  const { form: filled, set: put } = useFill(doc, advanceForm, newAdvance(), true);
  const form = filled.customer ? filled : { ...filled, customer: first };
  const now = useToday();
  const { busy, error, run } = useAction(failure);
  useStay(busy !== null);
  const [preview, setPreview] = useState<OpeningAdvancePreview | null>(null);
  const [success, setSuccess] = useState<string | null>(null);
  const [open, setOpen] = useState<'customer' | 'reason' | null>(null);

  const title = doc ? `${t('mobile.cust3.oa.doc_title')} ${doc.doc_no ?? ''}` : t('mobile.cust3.oa.new');
  const headerBackTitle = t('mobile.common.back'); // short, to leave the title its room
  useHeader({ title, headerBackTitle });
  const editable = may && (!doc || doc.status === 'draft');
  const locked = !editable || busy !== null; // the form is filled anew when the action is over
  const complete = isComplete(form);
  const set = (change: Partial<AdvanceForm>) => {
    put(change);
    if (!('customer' in change || 'date' in change || 'amount' in change)) return;
    setPreview(null); // it was about other figures
    setSuccess(null);
  };

  /** Runs an action and shows the text that it gives. */
  const act = (name: string, work: () => Promise<string | null>) => {
    setSuccess(null);
    return run(name, async () => setSuccess(await work()));
  };
  const refresh = async (last: OpeningAdvance) => onChange(await fetchOpeningAdvance(last.id).catch(() => last));
  /** After a failure: the document, when it is no longer where the form has it. */
  const movedOn = async ({ id, status }: OpeningAdvance) => {
    const now = await fetchOpeningAdvance(id).catch(() => null);
    if (!now || now.status === status) return null;
    onChange(now);
    return now;
  };
  const check = () =>
    act('check', async () => {
      const answer = await previewOpeningAdvance(advanceBody(form));
      setPreview(answer);
      if (!answer.ok) throw new Error(answer.errors.map(toldText).join('; '));
      return t('mobile.cust3.oa.check_ok');
    });
  const save = async (post: boolean) => {
    if (!complete) return;
    await act(post ? 'post' : 'save', async () => {
      if (!doc) {
        const saved = await createOpeningAdvance(advanceBody(form), post);
        if (!saved) throw new Error(t('mobile.cust3.oa.already_loaded'));
        if (post && saved.status === 'draft') await postOpeningAdvance(saved.id).catch(() => {}); // its page shows it
        const to = { pathname: '/manage/customers/opening-advances/[id]', params: { id: saved.id } } as const;
        leave(() => router.replace(to));
        return null;
      }
      const body = advanceBody(form);
      try {
        const updated = await updateOpeningAdvance(doc.id, body);
        if (post) await postOpeningAdvance(doc.id);
        await refresh(post ? { ...updated, status: 'posted' } : updated);
      } catch (e) {
        const now = await movedOn(doc);
        const asWanted = post && now?.status === 'posted' && content(advanceBody(advanceForm(now))) === content(body);
        if (!asWanted) throw e;
      }
      setPreview(null);
      return t(post ? 'mobile.cust3.oa.posted_ok' : 'mobile.cust3.oa.saved');
    });
  };
  const reverse = (reason: string) => {
    setOpen(null);
    if (!doc) return;
    return act('reverse', async () => {
      await reverseOpeningAdvance({ id: doc.id, reason });
      await refresh({ ...doc, status: 'reversed' });
      return t('mobile.cust3.oa.reversed_ok');
    });
  };
  const remove = async (doc: OpeningAdvance) => {
    const [question, message] = [t('mobile.cust3.oa.delete_draft'), t('mobile.cust3.oa.delete_q')];
    if (!(await ask({ title: question, message, yes: t('common.delete'), danger: true }))) return;
    await run('delete', async () => {
      try {
        await deleteOpeningAdvance(doc.id);
        close();
      } catch (e) {
        await movedOn(doc);
        throw e;
      }
    });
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
          disabled={busy !== null}
          onPress={() => (editable ? setOpen('customer') : openCustomer())}
        />
        {editable && customer?.balance != null && (
          <Text style={kit.muted}>{t('mobile.cust3.oa.customer_balance', { v: money(customer.balance) })}</Text>
        )}
        <DateField
          label={t('mobile.cust3.oa.date')}
          required={editable}
          max={now}
          disabled={locked}
          value={form.date || now}
          onChange={(date) => set({ date })}
        />
        <MoneyField
          label={t('mobile.cust3.oa.amount')}
          required={editable}
          comma="first"
          placeholder="0.00"
          editable={!locked}
          value={form.amount}
          onChange={(amount) => set({ amount })}
        />
        <Field
          label={t('mobile.cust3.oa.note')}
          multiline
          placeholder={editable ? t('mobile.cust3.oa.note_ph') : undefined}
          editable={!locked}
          value={form.note}
          onChangeText={(note) => set({ note })}
        />
        <Field
          label={t('mobile.cust3.oa.reference')}
          placeholder={editable ? t('mobile.cust3.oa.reference_ph') : undefined}
          editable={!locked}
          value={form.reference}
          onChangeText={(reference) => set({ reference })}
        />
        <Field
          label={t('mobile.cust3.oa.external_ref')}
          autoCapitalize="none"
          autoCorrect={false}
          editable={!locked}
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
      <PageScroll>
        {page}
        {error && <ErrorLine text={error} />}
        {may && doc?.status === 'posted' && (
          <Button
            label={t('mobile.cust3.oa.reverse')}
            icon="undo-variant"
            look="line"
            tone="red"
            size="l"
            busy={busy !== null}
            onPress={() => setOpen('reason')}
          />
        )}
        <ReasonSheet
          visible={open === 'reason'}
          title={t('mobile.cust3.oa.reverse')}
          placeholder={t('mobile.cust3.oa.reverse_reason')}
          confirmLabel={t('mobile.cust3.oa.reverse')}
          danger
          onConfirm={reverse}
          onClose={() => setOpen(null)}
        />
      </PageScroll>
    );
  }
  return (
    <FormScreen
      saveLabel={t('mobile.cust3.oa.save_post')}
      onSave={() => save(true)}
      saving={busy !== null && busy !== 'check'}
      disabled={!complete || busy !== null}
      secondaryLabel={t('mobile.cust3.oa.save_draft')}
      onSecondary={() => save(false)}
      error={error}
      onDelete={doc ? () => remove(doc) : undefined}
      deleteLabel={t('mobile.cust3.oa.delete_draft')}
    >
      {page}
      <Button
        label={t('mobile.cust3.oa.check')}
        icon="check-all"
        look="soft"
        size="l"
        disabled={!complete || busy !== null}
        busy={busy === 'check'}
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
