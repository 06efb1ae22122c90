import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { Note } from '@/ui/cards';
import { ask } from '@/ui/dialog';
import { leadsToEarlier } from '@/ui/earlier';
import { ErrorLine } from '@/ui/errorLine';
import { FormSection } from '@/ui/form';
import { fmtDateTime, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TextSheet } from '@/ui/textSheet';
import { useAction } from '@/ui/useAction';
import { useClose, useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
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
  lineAsSent,
  newCorrection,
  withProduct,
} from './rules';

const LIST = '/manage/distribution/opening-corrections';

/** Saves a draft, posts it if asked to, and gives it as it is then; null when that does not come. */
async function change(id: string, body: CorrectionInput, post: boolean) {
  const read = () => fetchCorrection(id).catch(() => null);
  try {
    await updateCorrection(id, body);
    if (post) await postCorrection(id);
  } catch (e) {
    const now = post ? await read() : null;
    if (now?.status !== 'posted' || !holds(now, body)) throw e;
    return now; // posted by an earlier press, whose answer was lost
  }
  return read();
}

type Props = {
  /** Without it a new document is begun. */
  id?: string;
  /** For whom that is. */
  customer?: string;
};

/** Corrects what stood in a customer's shop, and what he owed, before the company kept it here. */
export function CorrectionForm({ id, customer }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose(LIST);
  const leave = useLeave();
  const may = useAuthStore((session) => hasPerm(session.claims, 'consignment.opening.correct'));
  const record = useForm(id ? () => fetchCorrection(id) : null, correctionDraft, newCorrection(customer), {
    focus: true,
    errorText: dadErr,
    terms: (there) => [there.status, correctionDraft(there)],
    rows: { lines: lineAsSent },
  });
  const { data: doc, busy, refuse, sending } = record;
  const editable = may && (!doc || doc.status === 'draft');
  const stores = useFresh(editable ? fetchStores : null, { focus: false, errorText: dadErr });
  const customers = customerOptions(stores.data ?? [], doc);
  const typed = doc && !editable ? correctionDraft(doc) : record.form;
  const offered = customers.some((one) => one.id === typed.customer);
  const form = offered ? typed : { ...typed, customer: null }; // what the field does not show is not sent
  const checking = useAction(dadErr);
  const [preview, setPreview] = useState<CorrectionPreview | null>(null);
  const [success, setSuccess] = useState<string | null>(null);
  const [reversing, setReversing] = useState(false);
  const [reason, setReason] = useState('');
  const [scans, setScans] = useState(0);
  const complete = isComplete(form);
  const waits = busy !== null || checking.busy !== null || scans > 0; // a scan that is still looked up becomes a line

  /** What was told was about other figures. */
  const forget = () => {
    setPreview(null);
    setSuccess(null);
    refuse(null);
    checking.setError(null);
  };
  const set = (change: Partial<CorrectionDraft>) => {
    record.set(change);
    if ('customer' in change || 'debt' in change) forget();
  };
  const setLines = (change: (lines: readonly CorrectionLine[]) => readonly CorrectionLine[]) => {
    record.set(({ lines }) => ({ lines: change(lines) }));
    forget();
  };

  const check = () => {
    forget();
    return checking.run('check', async () => {
      const { ok, items, errors } = await previewCorrection(correctionBody(form));
      setPreview(items[0] ?? null);
      const faults = errors.map(({ code, message }) => codeText('mobile.dist4.dad.errors.', code, message));
      if (!ok) throw new Error(faults.join('; '));
      setSuccess(t('mobile.dist4.dad.check_ok'));
    });
  };
  const save = async (post: boolean) => {
    setSuccess(null);
    checking.setError(null);
    if (!complete) return refuse(t(hasBadNumber(form) ? 'mobile.crm2.bad_number' : 'mobile.dist4.dad.errors.empty'));
    const yes = t('mobile.dist4.dad.save_post');
    if (post && !(await ask({ title: yes, message: t('mobile.dist4.dad.post_confirm'), yes }))) return;
    const body = correctionBody(form);
    const done = t(post ? 'mobile.dist4.dad.posted_ok' : 'mobile.dist4.dad.saved');
    const name = post ? 'post' : 'save';
    if (!id) {
      return record.act(
        name,
        () => create(body, post),
        (made) => {
          if (!made) return setSuccess(done);
          leave(() => router.replace({ pathname: `${LIST}/[id]`, params: { id: made.id } }));
        },
      );
    }
    return record.act(
      name,
      () => change(id, body, post),
      (now) => {
        if (now) record.reset(); // what was typed is what it says now
        setPreview(null);
        setSuccess(done);
      },
    );
  };
  const create = async (body: CorrectionInput, post: boolean) => {
    const name = stores.data?.find((store) => store.customer_id === body.customer_ref)?.customer_name ?? null;
    const made = await createCorrection(body, post, name).catch(
      leadsToEarlier((there) => router.navigate({ pathname: `${LIST}/[id]`, params: { id: there } })),
    );
    if (made && post && made.status === 'draft') await postCorrection(made.id).catch(() => {}); // its page shows it
    return made;
  };
  const remove = async ({ id, doc_no }: OpeningCorrection) => {
    const yes = t('mobile.dist4.dad.delete_draft');
    if (!(await ask({ title: yes, message: doc_no, yes, danger: true }))) return;
    await record.act('delete', () => deleteCorrection(id), close);
  };
  const reverse = async ({ id, doc_no }: OpeningCorrection, reason: string) => {
    const yes = t('mobile.dist4.dad.reverse');
    if (!(await ask({ title: yes, message: `${doc_no}: ${reason}`, yes, danger: true }))) return;
    setReversing(false);
    setReason(reason); // for another try
    setSuccess(null);
    await record.act(
      'reverse',
      () => reverseCorrection(id, reason),
      () => setSuccess(t('mobile.dist4.dad.reversed_ok')),
    );
  };

  if (record.missing) return <PageState error={record.error} onRetry={() => record.reload()} />;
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
      <Sending value={!editable || sending}>
        <CorrectionFields form={form} set={set} options={customers} editable={editable} />
      </Sending>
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
            disabled={sending}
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
          onChange={
            editable ? (next) => setLines((lines) => lines.map((one) => (one.id === next.id ? next : one))) : undefined
          }
          onRemove={() => setLines((lines) => lines.filter((one) => one.id !== line.id))}
        />
      ))}
      {doc && !editable && <Pair label={t('mobile.dist4.dad.amount')} value={money(doc.value_at_price)} bold="both" />}
      {editable && (
        <Button
          label={t('mobile.dist4.dad.check')}
          icon="magnify-scan"
          look="soft"
          size="l"
          disabled={!complete || waits}
          busy={checking.busy !== null}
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
          onChange={() => record.reload()}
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
        record={record}
        saving={busy !== null || scans > 0}
        disabled={!complete || waits}
        secondaryLabel={t('mobile.dist4.dad.save_draft')}
        onSecondary={() => save(false)}
        error={record.refusal ?? checking.error}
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
      {record.refusal && <ErrorLine text={record.refusal} />}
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
          <TextSheet
            visible={reversing}
            title={t('mobile.dist4.dad.reverse')}
            placeholder={t('mobile.dist4.dad.reverse_reason')}
            confirm={t('mobile.dist4.dad.reverse')}
            initial={reason}
            danger
            onSubmit={(reason) => reverse(doc, reason.trim())}
            onClose={() => setReversing(false)}
            max={500}
          />
        </>
      )}
    </PageScroll>
  );
}
