import { useFocusEffect, useLocalSearchParams, useRouter } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ApiError, detailCode } from '@/core/api';
import { sharePdf } from '@/core/files';
import { pathId } from '@/core/paths';
import { takePhoto, useRecoveredPhoto } from '@/core/photo';
import { orderFix } from '@/core/position';
import { timeLimit } from '@/core/timeLimit';
import { codeText } from '@/i18n/codeText';
import type { FilePart } from '@/platform/files';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ask } from '@/ui/dialog';
import { errorText } from '@/ui/errors';
import { fmtDate, joined, money, qty } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { isBadMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pill, SectionLabel } from '@/ui/rows';
import { AuthImage } from '@/ui/serverFiles';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, statusTone } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
import { StoreGate } from '@/workspaces/field/gates';
import { fetchWarehouses } from '@/workspaces/field/stock';
import { fetchPayDesks } from '../../finance/receipts';
import { distError } from '../errors';
import { useDepositFlowBase } from '../flow';
import {
  attachmentFilePath,
  createSettlement,
  deleteAttachment,
  deleteDraftSettlement,
  EDITABLE,
  fetchAttachments,
  fetchSettlement,
  fetchSettlements,
  type SettlementAttachment,
  type SettlementDetail,
  submitSettlement,
  updateSettlement,
  uploadAttachment,
} from '../settlements';
import { PaymentCard, RefillCard, ResultCard, StatusBanner } from './cards';
import { shownFigures } from './figures';
import { EMPTY, patchOf, paymentOf, toForm } from './form';
import { LineCard } from './lineCard';
import { draftOf, inMode, type LineDraft, type Mode, totalsOf } from './lines';

const MODES = ['sold', 'shelf'] as const;
const ONCE = { focus: false };
const KEEP = 5000; // the camera does not wait longer for the draft

/** The store's settlement that is under way: one that waits for the office, else one to go on with, else a new one. */
async function open(id: string | undefined, store: string | undefined): Promise<SettlementDetail> {
  if (id) return fetchSettlement(id);
  if (!store) throw new Error('no store');
  const rows = await fetchSettlements({ store });
  const there =
    rows.find((row) => row.status === 'pending_approval') ?? rows.find((row) => EDITABLE.includes(row.status));
  return there ? fetchSettlement(there.id) : createSettlement(store);
}
const openError = (e: unknown) =>
  errorText(e, { keys: (code) => (code === 'nothing_at_store' ? ['mobile.field.no_deposit'] : []) });

const isGone = (e: unknown) => e instanceof ApiError && e.status === 404;

export const SettleScreenRoute = () => (
  <StoreGate>
    <SettleScreen />
  </StoreGate>
);

function SettleScreen() {
  const { id, store } = useLocalSearchParams<{ id?: string; store?: string }>();
  const { data, error, reload, setData } = useFresh(() => open(id, store), {
    question: `${id ?? ''} ${store ?? ''}`,
    focus: false,
    errorText: openError,
  });
  if (!data) return <PageState error={error} onRetry={() => reload()} />;
  return <Settlement key={data.id} settlement={data} onChange={setData} />;
}

type Props = { settlement: SettlementDetail; onChange: (settlement: SettlementDetail) => void };

function Settlement({ settlement, onChange }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const base = useDepositFlowBase();
  const close = useClose(base === '/field' ? '/field' : '/');
  const { id, lines } = settlement;
  const owner = { settlement: id };
  const editable = EDITABLE.includes(settlement.status);
  const approval = settlement.approval_required !== false;

  const warehouses = useFresh(fetchWarehouses, ONCE).data ?? [];
  const desks = useFresh(fetchPayDesks, ONCE).data ?? [];
  const [mode, setMode] = useState<Mode>('sold');
  const [notice, setNotice] = useState<string | null>(null);
  const { form, set, touched } = useFill(settlement, toForm, EMPTY, true);
  const { busy, error, setError, run } = useAction((e) => {
    const code = e instanceof ApiError ? detailCode(e.detail) : undefined;
    if (code === 'bad_warehouse') return t('cons.settle.err_extra_wh');
    if (code !== 'settlement_pending') return distError(e);
    const { doc_no = '' } = (e as ApiError).detail as { doc_no?: string };
    return t('mobile.field.st_pending_exists', { doc: doc_no });
  });
  const locked = busy !== null;
  useStay(busy === 'send' || busy === 'photo');

  const refills = form.refills || settlement.refill_locked === true;
  const totals = totalsOf(settlement, form.drafts, refills, mode);
  const shown = shownFigures(settlement, form, totals, editable);
  const { paid, rest } = paymentOf(form, totals);
  const summary = t('mobile.dist.sign_summary', {
    ...{ units: qty(totals.sold), amount: money(totals.billed), paid: money(paid), rest: money(rest) },
  });
  const content = `${summary} ${totals.returned}`;

  // ---- photo and signature
  const [files, setFiles] = useState<readonly SettlementAttachment[] | null>(settlement.attachments ?? null);
  const [seen, setSeen] = useState(settlement);
  if (seen !== settlement) {
    setSeen(settlement);
    if (settlement.attachments) setFiles(settlement.attachments);
  }
  const photo = files?.find((file) => file.kind === 'shelf_photo');
  const signature = files?.find((file) => file.kind === 'signature');
  // What the signature was given for: one that comes with the settlement counts for the figures as loaded.
  const [signedFor, setSignedFor] = useState<string | null>(null);
  if (signature && signedFor === null) setSignedFor(content);
  const stale = signature !== undefined && signedFor !== null && signedFor !== content;
  const isSigned = signature !== undefined && !stale;
  const needsSignature = files !== null && (totals.sold > 0 || totals.returned > 0);
  const sendsOnceSigned = useRef(false);
  const unread = useRef(false); // the last look for a signature has failed

  const known = files !== null;
  useFocusEffect(
    useCallback(() => {
      if (!known) return;
      fetchAttachments({ settlement: id }).then(
        (now) => {
          unread.current = false;
          setFiles(now);
        },
        () => {
          unread.current = true;
        },
      );
    }, [known, id]),
  );

  /** A signature for other figures must not be taken for one of these. Throws when it can't be removed. */
  const dropStale = async () => {
    if (!stale) return;
    for (const file of (files ?? []).filter((one) => one.kind === 'signature')) {
      await deleteAttachment(owner, file.id).catch((e) => {
        if (!isGone(e)) throw e;
      });
      setFiles((all) => all?.filter((one) => one.id !== file.id) ?? null);
    }
    setSignedFor(null);
  };
  const goSign = async () => {
    await dropStale();
    setSignedFor(content);
    router.navigate({ pathname: `${base}/sign`, params: { settlement: id, summary } });
  };

  // ---- saving and sending
  const faultOf = (): string | null => {
    if (totals.unreadable || isBadMoney(form.paid)) return t('mobile.crm2.bad_number');
    if (totals.over) return t('dist.errors.bad_sold_qty');
    return null;
  };
  const sendFault = (): string | null => {
    const fault = faultOf();
    if (fault) return fault;
    if (totals.noReason) return t('dist.count.err_reason');
    if (!totals.moved && totals.refilled <= 0) return t('mobile.field.st_nothing');
    if (refills && totals.refilled > 0 && !form.source) return t('cons.settle.err_extra_wh');
    if (totals.returned > 0 && !form.returnTo) return t('dist.errors.return_location_required');
    if (form.due === null || (form.due === '' && rest > 0)) return t('mobile.dist.due_required');
    return null;
  };
  const body = () => patchOf(settlement, { ...form, refills }, totals, mode);

  const saveDraft = () => {
    setNotice(null);
    const fault = faultOf();
    if (fault) return setError(fault);
    return run('draft', async () => {
      await dropStale();
      onChange(await updateSettlement(id, body()));
      setNotice(t('mobile.dist.draft_saved'));
    });
  };
  const send = () => {
    setNotice(null);
    const fault = sendFault();
    if (fault) return setError(fault);
    return run('send', async () => {
      if (needsSignature && !isSigned) {
        sendsOnceSigned.current = true;
        if (unread.current) {
          const now = await fetchAttachments(owner);
          unread.current = false;
          setFiles(now);
          if (now.some((file) => file.kind === 'signature')) return; // it goes on by itself when it counts
        }
        return goSign();
      }
      const fix = await orderFix();
      await updateSettlement(id, { ...body(), counted_at: new Date().toISOString(), ...fix });
      const sent = await submitSettlement(id);
      if (sent) onChange(sent);
    });
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new list of files can bring the signature
  useEffect(() => {
    if (!sendsOnceSigned.current || !isSigned) return;
    sendsOnceSigned.current = false;
    send();
  }, [files]);

  const keepPhoto = (file: FilePart) =>
    run('photo', async () => {
      const added = await uploadAttachment(owner, 'shelf_photo', file);
      setFiles((all) => [added, ...(all ?? [])]);
      if (!photo) return;
      await deleteAttachment(owner, photo.id).catch(() => {}); // the new one stands before it
      setFiles((all) => all?.filter((one) => one.id !== photo.id) ?? null);
    });
  const route = `${base}/settle?id=${id}`;
  useRecoveredPhoto(route, (_, taken) => void keepPhoto(taken));
  const shoot = async () => {
    // The system may end the app while the camera is open: the count must not go with it.
    if (touched && !faultOf()) {
      await run('photo', () =>
        timeLimit(KEEP, async (signal) => {
          await dropStale();
          await updateSettlement(id, body(), signal);
        }).catch(() => {}),
      );
    }
    const taken = await takePhoto({ route, tag: 'shelf' });
    if (taken) await keepPhoto(taken);
  };

  const remove = async () => {
    const sure = await ask({
      title: t('mobile.field.delete_draft_q', { doc: settlement.doc_no ?? '' }),
      message: t('mobile.field.delete_draft_body'),
      yes: t('mobile.field.delete_draft_yes'),
      no: t('mobile.field.delete_draft_no'),
      danger: true,
    });
    if (!sure) return;
    await run('delete', async () => {
      await deleteDraftSettlement(id).catch((e) => {
        if (!isGone(e)) throw e;
      });
      close();
    });
  };
  const print = () =>
    run('print', () =>
      sharePdf(
        `/sales-orders/${pathId(settlement.sales_order_id ?? '')}/pdf?copies=1`,
        `${settlement.sales_order_no || 'SO'}.pdf`,
      ),
    );

  const change = (next: Partial<typeof form>) => {
    setNotice(null);
    set(next);
  };
  const setDraft = (line: string, next: Partial<LineDraft>) => {
    const now = form.drafts[line];
    if (now) change({ drafts: { ...form.drafts, [line]: { ...now, ...next } } });
  };
  const card = { settlement, form, shown, editable, locked, onChange: change };
  return (
    <FormScreen
      saveLabel={editable ? t(approval ? 'cons.settle.submit' : 'dist.count.send_post') : t('mobile.ui.close')}
      onSave={editable ? send : close}
      saving={editable && locked}
      disabled={editable && totals.over}
      secondaryLabel={t('mobile.dist.draft_btn')}
      onSecondary={editable ? saveDraft : undefined}
      error={error}
      onDelete={settlement.status === 'draft' ? remove : undefined}
      deleteLabel={t('mobile.field.delete_draft')}
    >
      <Text style={[kit.muted, s.store]} numberOfLines={1}>
        {joined(settlement.location_name, settlement.customer_name)}
      </Text>
      <View style={kit.row}>
        <Text style={[kit.heading, kit.fill]}>
          {`${settlement.doc_no || '—'} · ${fmtDate(settlement.settlement_date)}`}
        </Text>
        <Pill
          label={codeText('cons.status.', settlement.status)}
          tone={statusTone(settlement.status === 'pending_approval' ? 'pending' : settlement.status)}
        />
      </View>
      <StatusBanner settlement={settlement} editable={editable} printing={busy === 'print'} onPrint={print} />
      {editable && (
        <>
          <ChipSet
            options={MODES}
            value={mode}
            onChange={(next) => {
              if (next === mode) return;
              set({ drafts: inMode(lines, form.drafts, mode) });
              setMode(next);
            }}
            labelOf={(one) => t(`mobile.dist.mode_${one}`)}
            look="segment"
            tabs
            disabled={locked}
          />
          <Text style={kit.muted}>{t(`mobile.dist.hint_${mode}`)}</Text>
        </>
      )}
      <SectionLabel>{t('mobile.dist.in_deposit', { n: lines.length })}</SectionLabel>
      {lines.map((line) => (
        <LineCard
          key={line.id}
          line={line}
          draft={form.drafts[line.id] ?? draftOf(line)}
          mode={mode}
          editable={editable}
          locked={locked}
          approval={approval}
          onChange={setDraft}
        />
      ))}
      {photo && <AuthImage path={attachmentFilePath(owner, photo.id)} style={s.photo} />}
      {editable && known && (
        <Button
          look={photo ? 'soft' : 'line'}
          icon="camera-outline"
          label={t(photo ? 'mobile.dist.retake' : 'mobile.dist.add_photo')}
          busy={busy === 'photo'}
          onPress={shoot}
        />
      )}
      <SectionLabel>{t('mobile.dist.payment_label', { amount: money(shown.billed) })}</SectionLabel>
      <PaymentCard {...card} desks={desks} warehouses={warehouses} />
      <RefillCard {...card} mode={mode} warehouses={warehouses} />
      {['draft', 'rejected', 'pending_approval'].includes(settlement.status) && (
        <ResultCard settlement={settlement} shown={shown} refills={refills} />
      )}
      {known && (
        <>
          <SectionLabel>{t('mobile.dist.sign_title')}</SectionLabel>
          <Tap
            onPress={editable ? () => run('sign', goSign) : undefined}
            disabled={locked}
            name={t('mobile.dist.sign_title')}
            style={s.box}
          >
            {isSigned ? (
              <>
                <AuthImage path={attachmentFilePath(owner, signature.id)} style={s.signature} contain />
                <Text style={kit.muted}>{t('dist.capture.signed', { name: signature.signed_by_name ?? '' })}</Text>
              </>
            ) : (
              <>
                {settlement.customer_name && <Text style={kit.text}>{settlement.customer_name}</Text>}
                <Text style={kit.muted}>{`${t('mobile.dist.sign_here')} ✍`}</Text>
              </>
            )}
          </Tap>
          {editable && (
            <View style={s.note}>
              <Icon name="map-marker-outline" size={18} color={colors.textMuted} />
              <Text style={[kit.muted, kit.fill]}>
                {`${needsSignature ? `${t('mobile.dist.sign_needed')} ` : ''}${t('mobile.dist.sign_note')}`}
              </Text>
            </View>
          )}
        </>
      )}
      {notice && <Notice tone="green" text={notice} />}
    </FormScreen>
  );
}

const s = StyleSheet.create({
  store: { textAlign: 'center' },
  photo: { height: 200, borderRadius: 14, overflow: 'hidden' },
  box: {
    minHeight: 96,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    padding: 12,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: colors.inputBorder,
    borderRadius: 14,
    backgroundColor: colors.surface,
  },
  signature: { width: '100%', height: 120, backgroundColor: colors.surface },
  note: { flexDirection: 'row', gap: 8 },
});
