import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { KV, Note, ReasonSheet } from '@/ui/cards';
import { ask } from '@/ui/dialog';
import { leadsToEarlier } from '@/ui/earlier';
import { ErrorLine } from '@/ui/errorLine';
import { FormSection } from '@/ui/form';
import { fmtDateTime, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose, useLeave } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
import {
  type CorrectionInput,
  type CorrectionPreview,
  createCorrection,
  deleteCorrection,
  fetchCorrection,
  holds,
  type OpeningCorrection,
  postCorrection,
  previewCorrection,
  reverseCorrection,
  updateCorrection,
} from '../corrections';
import { dadErr } from '../errors';
import { ProductAdder } from '../productAdder';
import { fetchStores } from '../stores';
import { CheckCard, FiguresCard, PhotosCard } from './cards';
import { CorrectionFields } from './fields';
import { LineCard } from './lineCard';
import {
  type CorrectionDraft,
  type CorrectionLine,
  correctionBody,
  correctionDraft,
  customerOptions,
  DAD_TONE,
  hasBadNumber,
  isComplete,
  newCorrection,
  withProduct,
} from './rules';

const LIST = '/manage/distribution/opening-corrections';

type Props = {
  doc: OpeningCorrection | null;
  /** For whom a new document is begun. */
  customer?: string;
  /** The document as it is now; null when it has changed and has to be loaded. */
  onChange?: (doc: OpeningCorrection | null) => void;
};

/** Corrects what stood in a customer's shop, and what he owed, before the company kept it here. */
export function CorrectionForm({ doc, customer, onChange = () => {} }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose(LIST);
  const leave = useLeave();
  const may = useAuthStore((session) => hasPerm(session.claims, 'consignment.opening.correct'));
  const editable = may && (!doc || doc.status === 'draft');
  const filled = useFill(doc, correctionDraft, newCorrection(customer), 'untouched');
  const stores = useFresh(editable ? fetchStores : null, { focus: false, errorText: dadErr });
  const customers = customerOptions(stores.data ?? [], doc);
  const typed = doc && !editable ? correctionDraft(doc) : filled.form;
  const offered = customers.some(({ id }) => id === typed.customer);
  const form = offered ? typed : { ...typed, customer: null }; // what the field does not show is not sent
  const { busy, error, setError, run } = useAction(dadErr);
  const [preview, setPreview] = useState<CorrectionPreview | null>(null);
  const [success, setSuccess] = useState<string | null>(null);
  const [reversing, setReversing] = useState(false);
  const [reason, setReason] = useState('');
  const [scans, setScans] = useState(0);
  useStay(busy !== null && busy !== 'check');
  const locked = !editable || busy !== null;
  const complete = isComplete(form);
  const waits = busy !== null || scans > 0; // a scan that is still looked up becomes a line

  const forget = () => {
    setPreview(null); // it was about other figures
    setSuccess(null);
  };
  const set = (change: Partial<CorrectionDraft>) => {
    filled.set(change);
    if ('customer' in change || 'debt' in change) forget();
  };
  const setLines = (change: (lines: readonly CorrectionLine[]) => readonly CorrectionLine[]) => {
    filled.set(({ lines }) => ({ lines: change(lines) }));
    forget();
  };

  /** Runs an action and shows the text that it gives. */
  const act = (name: string, work: () => Promise<string | null>) => {
    setSuccess(null);
    return run(name, async () => setSuccess(await work()));
  };
  const check = () =>
    act('check', async () => {
      const { ok, items, errors } = await previewCorrection(correctionBody(form));
      setPreview(items[0] ?? null);
      const faults = errors.map(({ code, message }) => codeText('mobile.dist4.dad.errors.', code, message));
      if (!ok) throw new Error(faults.join('; '));
      return t('mobile.dist4.dad.check_ok');
    });
  const save = async (post: boolean) => {
    if (!complete) {
      setSuccess(null);
      return setError(t(hasBadNumber(form) ? 'mobile.crm2.bad_number' : 'mobile.dist4.dad.errors.empty'));
    }
    const yes = t('mobile.dist4.dad.save_post');
    if (post && !(await ask({ title: yes, message: t('mobile.dist4.dad.post_confirm'), yes }))) return;
    const body = correctionBody(form);
    return act(post ? 'post' : 'save', () => (doc ? change(doc, body, post) : create(body, post)));
  };
  const create = async (body: CorrectionInput, post: boolean) => {
    const name = stores.data?.find((store) => store.customer_id === body.customer_ref)?.customer_name ?? null;
    const saved = await createCorrection(body, post, name).catch(
      leadsToEarlier((id) => router.navigate({ pathname: `${LIST}/[id]`, params: { id } })),
    );
    if (!saved) return t(post ? 'mobile.dist4.dad.posted_ok' : 'mobile.dist4.dad.saved');
    if (post && saved.status === 'draft') await postCorrection(saved.id).catch(() => {}); // its page shows it
    leave(() => router.replace({ pathname: `${LIST}/[id]`, params: { id: saved.id } }));
    return null;
  };
  const change = async (draft: OpeningCorrection, body: CorrectionInput, post: boolean) => {
    try {
      await updateCorrection(draft.id, body);
      if (post) await postCorrection(draft.id);
    } catch (e) {
      const now = await fetchCorrection(draft.id).catch(() => null);
      if (!now || now.status === 'draft') throw e;
      show(now);
      if (!post || now.status !== 'posted' || !holds(now, body)) throw e;
      return t('mobile.dist4.dad.posted_ok'); // by an earlier press, whose answer was lost
    }
    setPreview(null);
    const now = await fetchCorrection(draft.id).catch(() => null);
    if (now || post) show(now);
    return t(post ? 'mobile.dist4.dad.posted_ok' : 'mobile.dist4.dad.saved');
  };
  /** What is typed is saved, or can't be any more. */
  const show = (now: OpeningCorrection | null) => {
    filled.reset();
    onChange(now);
  };
  const remove = async ({ id, doc_no }: OpeningCorrection) => {
    const yes = t('mobile.dist4.dad.delete_draft');
    if (!(await ask({ title: yes, message: doc_no, yes, danger: true }))) return;
    if (await run('delete', () => deleteCorrection(id))) close();
  };
  const reverse = async ({ id, doc_no }: OpeningCorrection, reason: string) => {
    const yes = t('mobile.dist4.dad.reverse');
    if (!(await ask({ title: yes, message: `${doc_no}: ${reason}`, yes, danger: true }))) return;
    setReversing(false);
    setReason(reason); // for another try
    await act('reverse', async () => {
      await reverseCorrection(id, reason);
      onChange(await fetchCorrection(id).catch(() => null));
      return t('mobile.dist4.dad.reversed_ok');
    });
  };

  const linesTitle = `${t('mobile.dist4.dad.product')} · ${form.lines.length}`;
  const page = (
    <>
      <Text style={kit.muted}>{t('mobile.dist4.dad.explain')}</Text>
      {doc && (
        <View style={kit.row}>
          <Text style={[kit.heading, kit.fill]}>{`${t('mobile.dist4.dad.doc_title')} ${doc.doc_no}`}</Text>
          <Pill label={t(`mobile.dist4.dad.status_${doc.status}`)} tone={DAD_TONE[doc.status]} />
        </View>
      )}
      {doc?.status === 'reversed' && (
        <Notice
          tone="red"
          text={t('mobile.dist4.dad.reversed_note', {
            at: doc.reversed_at ? fmtDateTime(doc.reversed_at) : '',
            reason: doc.reversal_reason ?? '',
          })}
        />
      )}
      <CorrectionFields form={form} set={set} options={customers} editable={editable} locked={locked} />
      {stores.error && <PageState inline error={stores.error} onRetry={() => stores.reload()} />}
      {editable && (
        <FormSection
          icon="barcode-scan"
          title={t('mobile.dist4.dad.add_line')}
          subtitle={t('mobile.dist4.dad.lines_hint')}
        >
          <ProductAdder
            onAdd={(product) => setLines((lines) => withProduct(lines, product))}
            onWaiting={setScans}
            disabled={locked}
          />
        </FormSection>
      )}
      {form.lines.length > 0 && <SectionLabel>{linesTitle}</SectionLabel>}
      {form.lines.map((line) => (
        <LineCard
          key={line.id}
          line={line}
          stored={doc?.customer_id === form.customer ? doc?.lines.find((one) => one.product_id === line.id) : undefined}
          closed={doc !== null && doc.status !== 'draft'}
          locked={locked}
          onChange={
            editable ? (next) => setLines((lines) => lines.map((one) => (one.id === next.id ? next : one))) : undefined
          }
          onRemove={() => setLines((lines) => lines.filter((one) => one.id !== line.id))}
        />
      ))}
      {doc && !editable && <KV label={t('mobile.dist4.dad.amount')} value={money(doc.value_at_price)} strong />}
      {editable && (
        <Button
          label={t('mobile.dist4.dad.check')}
          icon="magnify-scan"
          look="soft"
          size="l"
          disabled={!complete || waits}
          busy={busy === 'check'}
          onPress={check}
        />
      )}
      {editable && preview && <CheckCard preview={preview} />}
      {doc && doc.status !== 'draft' && <FiguresCard doc={doc} />}
      {doc && (
        <PhotosCard
          doc={doc}
          mayAdd={may && doc.status !== 'reversed'}
          mayRemove={editable}
          onChange={async () => {
            const now = await fetchCorrection(doc.id).catch(() => null);
            if (now) onChange(now);
          }}
        />
      )}
      {success && <Note tint="green">{success}</Note>}
    </>
  );
  if (editable) {
    return (
      <FormScreen
        saveLabel={t('mobile.dist4.dad.save_post')}
        onSave={() => save(true)}
        saving={waits && busy !== 'check'}
        disabled={!complete || waits}
        secondaryLabel={t('mobile.dist4.dad.save_draft')}
        onSecondary={() => save(false)}
        error={error}
        onDelete={doc ? () => remove(doc) : undefined}
        deleteLabel={t('mobile.dist4.dad.delete_draft')}
      >
        {page}
      </FormScreen>
    );
  }
  return (
    <PageScroll>
      {page}
      {error && <ErrorLine text={error} />}
      {may && doc?.status === 'posted' && (
        <>
          <Button
            label={t('mobile.dist4.dad.reverse')}
            icon="undo"
            look="line"
            tone="red"
            size="l"
            busy={busy === 'reverse'}
            onPress={() => setReversing(true)}
          />
          <ReasonSheet
            visible={reversing}
            title={t('mobile.dist4.dad.reverse')}
            placeholder={t('mobile.dist4.dad.reverse_reason')}
            confirmLabel={t('mobile.dist4.dad.reverse')}
            initial={reason}
            danger
            onConfirm={(reason) => reverse(doc, reason.trim())}
            onClose={() => setReversing(false)}
          />
        </>
      )}
    </PageScroll>
  );
}
