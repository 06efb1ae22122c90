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
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose, useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
import { errText } from '@/workspaces/catalog/errors';
import type { PickedProduct } from '../linePicker';
import { isUnreadable, withPicked } from '../pickedLines';
import {
  cancelWriteoff,
  createWriteoff,
  deleteWriteoff,
  fetchWriteoff,
  postWriteoff,
  updateWriteoff,
  type WriteOff,
  type WriteOffStatus,
} from '../writeoffs';
import { DocHead, DocHistory } from './about';
import { DocFields } from './fields';
import { DocFiles } from './files';
import { bodyOf, EMPTY, isSavable, lineOf, toFields, type WriteOffFields } from './form';
import { DocLines } from './lines';

const LIST = '/manage/inventory/write-offs';
const whyNot = errText('wo');
/** After such a refusal the document is no longer what the screen shows. */
const isAboutState = (e: unknown) => isRefusal(e) && [404, 409, 410].includes(e.status);

/** A new write-off, or the one with this id. */
export function WriteoffForm({ id }: { id?: string }) {
  const record = useFresh(id ? () => fetchWriteoff(id) : null, { focus: false, errorText: whyNot });
  if (id && !record.data) return <PageState error={record.error} onRetry={async () => record.reload()} />;
  return <Form doc={record.data} onDoc={record.setData} />;
}

function Form({ doc, onDoc }: { doc: WriteOff | null; onDoc: (doc: WriteOff) => void }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose(LIST);
  const claims = useAuthStore((session) => session.claims);
  const mayWrite = hasPerm(claims, 'inventory.writeoff.create');
  const mayPost = hasPerm(claims, 'inventory.writeoff.post');

  const [fields, setFields] = useState<WriteOffFields>(() => (doc ? toFields(doc) : EMPTY));
  const [made, setMade] = useState<string | null>(null); // the draft of a new document whose posting has failed
  const [done, setDone] = useState<string | null>(null);
  const [cancelling, setCancelling] = useState(false);
  const [reason, setReason] = useState('');
  const [waiting, setWaiting] = useState(0); // scans: what they bring belongs to the document
  const { busy, error, setError, run } = useAction(whyNot);
  useStay(busy !== null);
  const locked = busy !== null;

  const open = !doc || doc.status === 'draft';
  const editable = open && mayWrite;
  const set = (change: Partial<WriteOffFields>) => {
    setDone(null);
    setFields((now) => ({ ...now, ...change }));
  };
  const apply = (next: WriteOff) => {
    onDoc(next);
    setFields(toFields(next));
  };

  const show = (id: string) => leave(() => router.replace({ pathname: `${LIST}/[id]`, params: { id } }));
  /** An earlier press or a colleague may have moved it on: then its present state shows, else what is typed stays. */
  const look = async (e: unknown): Promise<WriteOffStatus | null> => {
    const id = doc?.id ?? made;
    const now = id && isAboutState(e) ? await fetchWriteoff(id).catch(() => null) : null;
    if (!now || now.status === (doc?.status ?? 'draft')) return null;
    if (doc) apply(now);
    else show(now.id);
    return now.status;
  };
  const act = (name: string, goal: WriteOffStatus, success: string, work: () => Promise<unknown>) => {
    setDone(null);
    return run(name, async () => {
      await work().catch(async (e) => {
        if ((await look(e)) !== goal) throw e;
      });
      setDone(success);
    });
  };

  const addLine = (product: PickedProduct) => {
    const line = fields.lines.find((one) => one.product_id === product.id);
    setError(line && isUnreadable(line) ? `${line.name}: ${t('mobile.crm2.bad_number')}` : null);
    setDone(null);
    setFields((now) => ({ ...now, lines: withPicked(now.lines, lineOf(product)) })); // a scan answers late
  };
  /** Stops when a quantity can't be read: its line would be left out. */
  const readable = () => {
    const line = fields.lines.find(isUnreadable);
    if (line) setError(`${line.name}: ${t('mobile.crm2.bad_number')}`);
    return !line;
  };
  const save = (posts: boolean) =>
    act(
      'save',
      posts ? 'posted' : 'draft',
      t(posts ? 'mobile.inv2.wo.posted_ok' : 'mobile.inv2.wo.saved'),
      async () => {
        const known = doc?.id ?? made;
        const body = bodyOf(fields);
        if (doc) {
          const saved = await updateWriteoff(doc.id, body);
          return apply(posts ? await postWriteoff(doc.id) : saved);
        }
        // Two steps, so that a lost answer never leaves open whether the goods have left the stock.
        const { id } = await (known ? updateWriteoff(known, body) : createWriteoff(body));
        setMade(id);
        if (posts) await postWriteoff(id);
        show(id);
      },
    );
  const saveDraft = async () => {
    if (isSavable(fields) && readable()) await save(false);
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
    await act('cancel', 'cancelled', t('mobile.inv2.wo.cancelled_ok'), async () => {
      apply(await cancelWriteoff(doc.id, why));
      setReason('');
      setCancelling(false);
    });
  };
  const confirmDelete = async (id: string) => {
    const agreed = await ask({
      title: t('mobile.inv2.wo.delete_title'),
      message: t('mobile.inv2.wo.delete_msg'),
      yes: t('mobile.inv2.wo.delete_draft'),
      danger: true,
    });
    if (!agreed) return;
    await run('delete', async () => {
      await deleteWriteoff(id);
      close();
    });
  };
  /** Only the files and the history are new: what is typed stays. */
  const refreshFiles = async (id: string, text: string) => {
    const { attachments, history } = await fetchWriteoff(id);
    if (doc) onDoc({ ...doc, attachments, history });
    setDone(text);
  };

  const foot = (
    <>
      {(error || done) && (
        <View style={s.message}>{error ? <ErrorLine text={error} /> : <Notice tone="green" text={done ?? ''} />}</View>
      )}
      {editable && (
        <FooterButton
          label={t(mayPost ? 'mobile.inv2.wo.save_post' : 'mobile.inv2.wo.save_draft')}
          onPress={() => (mayPost ? confirmPost() : saveDraft())}
          disabled={!isSavable(fields)}
          busy={locked || waiting > 0}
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
          busy={locked}
        />
      )}
    </>
  );
  return (
    <PageScroll foot={foot}>
      {doc && <DocHead doc={doc} />}
      <DocFields doc={doc} fields={fields} set={set} editable={editable} locked={locked} />
      <DocLines
        closed={open ? null : doc}
        lines={fields.lines}
        onLines={(lines) => set({ lines })}
        onPick={addLine}
        onWaiting={setWaiting}
        editable={editable}
        locked={locked}
      />
      {doc && (
        <DocFiles
          doc={doc}
          mayAdd={mayWrite && doc.status !== 'cancelled'}
          mayRemove={editable}
          onChange={(text) => refreshFiles(doc.id, text)}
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
            editable={!locked}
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
    </PageScroll>
  );
}

const s = StyleSheet.create({ message: { paddingHorizontal: 16, paddingVertical: 8 } });
