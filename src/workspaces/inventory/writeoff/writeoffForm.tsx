import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { isRefusal } from '@/core/api';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field, FormSection } from '@/ui/form';
import { fmtDate } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { MineAgain } from '@/ui/mineAgain';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useClose, useLeave } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { errText } from '@/workspaces/catalog/errors';
import { NO_SCANS, type PickedProduct } from '../linePicker';
import { isUnreadable, withPicked } from '../pickedLines';
import {
  cancelWriteoff,
  changeAndPostWriteoff,
  createWriteoff,
  deleteWriteoff,
  fetchWriteoff,
  postWriteoff,
  updateWriteoff,
} from '../writeoffs';
import { DocHead, DocHistory } from './about';
import { DocFields } from './fields';
import { DocFiles } from './files';
import { bodyOf, EMPTY, isSavable, lineAsSent, lineOf, toFields } from './form';
import { DocLines } from './lines';

const LIST = '/manage/inventory/write-offs';
const whyNot = errText('wo');
/** After such a refusal the document is no longer what the screen shows. */
const isAboutState = (e: unknown) => isRefusal(e) && [404, 409, 410].includes(e.status);

/** A new write-off, or the one with this id. */
export function WriteoffForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose(LIST);
  const claims = useAuthStore((session) => session.claims);
  const mayWrite = hasPerm(claims, 'inventory.writeoff.create');
  const mayPost = hasPerm(claims, 'inventory.writeoff.post');

  const record = useForm(id ? () => fetchWriteoff(id) : null, toFields, EMPTY, {
    errorText: whyNot,
    terms: (there) => bodyOf(toFields(there)),
    rows: { lines: lineAsSent },
  });
  const [made, setMade] = useState<string | null>(null); // the draft of a new document whose posting has failed
  const [done, setDone] = useState<string | null>(null);
  const [cancelling, setCancelling] = useState(false);
  const [reason, setReason] = useState('');
  const [scans, setScans] = useState(NO_SCANS); // what they bring belongs to the document
  if (record.missing) return <PageState error={record.error} onRetry={async () => record.reload()} />;

  const { data: doc, busy, refuse } = record;
  const open = !doc || doc.status === 'draft';
  const editable = open && mayWrite;
  const fields = open ? record.form : toFields(doc); // what is typed is not what a colleague has booked
  const set: typeof record.set = (change) => {
    setDone(null);
    record.set(change);
  };
  const act = <A,>(name: string, work: () => Promise<A>, success: string, after?: (answer: A) => void) => {
    setDone(null);
    return record.act(name, work, (answer) => {
      record.reset();
      setDone(success);
      after?.(answer);
    });
  };
  const show = (made: string) => leave(() => router.replace({ pathname: `${LIST}/[id]`, params: { id: made } }));

  const addLine = (product: PickedProduct) => {
    const bad = fields.lines.find((one) => one.product_id === product.id && isUnreadable(one));
    refuse(bad ? `${bad.name}: ${t('mobile.crm2.bad_number')}` : null);
    set((now) => ({ lines: withPicked(now.lines, lineOf(product)) })); // a scan answers late
    return !bad;
  };
  /** Stops when a quantity can't be read: its line would be left out. */
  const readable = () => {
    const line = fields.lines.find(isUnreadable);
    if (line) refuse(`${line.name}: ${t('mobile.crm2.bad_number')}`);
    return !line;
  };
  const save = (posts: boolean) => {
    const success = t(posts ? 'mobile.inv2.wo.posted_ok' : 'mobile.inv2.wo.saved');
    const body = bodyOf(fields);
    const change = posts ? changeAndPostWriteoff : updateWriteoff;
    if (doc) return act('save', () => change(doc.id, body), success);
    const create = async () => {
      if (made) {
        // Somebody may have moved it on: then it shows as it is.
        return change(made, body).catch((e) => {
          if (isAboutState(e)) show(made);
          throw e;
        });
      }
      // Two steps, so that a lost answer never leaves open whether the goods have left the stock.
      const draft = await createWriteoff(body);
      setMade(draft.id);
      return posts ? postWriteoff(draft.id) : draft;
    };
    return act('save', create, success, ({ id }) => show(id));
  };
  const savable = isSavable(fields) && scans.missed === 0;
  const saveDraft = async () => {
    if (savable && readable()) await save(false);
  };
  const confirmPost = async () => {
    if (!readable()) return;
    const agreed = await ask({
      title: t('mobile.inv2.wo.post_title'),
      message: t('mobile.inv2.wo.post_msg'),
      yes: t('mobile.inv2.wo.save_post'),
    });
    if (agreed) await save(true);
  };
  const doCancel = async () => {
    const why = reason.trim();
    if (!doc || !why) return;
    await act(
      'cancel',
      () => cancelWriteoff(doc.id, why),
      t('mobile.inv2.wo.cancelled_ok'),
      () => {
        setReason('');
        setCancelling(false);
      },
    );
  };
  const confirmDelete = async (id: string) => {
    const agreed = await ask({
      title: t('mobile.inv2.wo.delete_title'),
      message: t('mobile.inv2.wo.delete_msg'),
      yes: t('mobile.inv2.wo.delete_draft'),
      danger: true,
    });
    if (agreed) await record.act('delete', () => deleteWriteoff(id), close);
  };
  const refreshFiles = async (text: string) => {
    await record.reload();
    setDone(text);
  };

  const { refusal: error } = record;
  const foot = (
    <>
      <MineAgain inset record={record} />
      {(error || done) && (
        <View style={s.message}>{error ? <ErrorLine text={error} /> : <Notice tone="green" text={done ?? ''} />}</View>
      )}
      {editable && (
        <FooterButton
          label={t(mayPost ? 'mobile.inv2.wo.save_post' : 'mobile.inv2.wo.save_draft')}
          onPress={() => (mayPost ? confirmPost() : saveDraft())}
          disabled={!savable}
          busy={busy !== null || scans.waiting > 0}
          secondaryLabel={t('mobile.inv2.wo.save_draft')}
          onSecondary={mayPost ? saveDraft : undefined}
        />
      )}
      {doc?.status === 'posted' && mayPost && (
        <FooterButton
          danger
          label={t(cancelling ? 'mobile.inv2.wo.cancel_confirm' : 'mobile.inv2.wo.cancel')}
          onPress={cancelling ? doCancel : () => setCancelling(true)}
          disabled={cancelling && reason.trim() === ''}
          busy={busy !== null}
        />
      )}
    </>
  );
  return (
    <PageScroll foot={foot}>
      <Sending value={record.sending}>
        {doc && <DocHead doc={doc} />}
        <DocFields doc={doc} fields={fields} set={set} editable={editable} />
        <DocLines
          closed={open ? null : doc}
          lines={fields.lines}
          onLines={(lines) => set({ lines })}
          onPick={addLine}
          onScans={setScans}
          editable={editable}
          locked={busy !== null}
        />
        {doc && (
          <DocFiles
            doc={doc}
            mayAdd={mayWrite && doc.status !== 'cancelled'}
            mayRemove={editable}
            onChange={refreshFiles}
          />
        )}
        {doc && <DocHistory history={doc.history} />}
        {cancelling && (
          <FormSection icon="cancel" title={t('mobile.inv2.wo.cancel')}>
            <Field
              label={t('mobile.inv2.wo.cancel_reason')}
              required
              autoFocus
              maxLength={500}
              value={reason}
              onChangeText={setReason}
            />
            <Button look="soft" label={t('common.close')} onPress={() => setCancelling(false)} />
          </FormSection>
        )}
        {doc && editable && (
          <Button
            look="line"
            tone="red"
            size="l"
            icon="trash-can-outline"
            label={t('mobile.inv2.wo.delete_draft')}
            onPress={() => confirmDelete(doc.id)}
          />
        )}
        {doc && !open && <Text style={kit.muted}>{fmtDate(doc.doc_date)}</Text>}
      </Sending>
    </PageScroll>
  );
}

const s = StyleSheet.create({ message: { paddingHorizontal: 16, paddingVertical: 8 } });
