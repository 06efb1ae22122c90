import { useRouter } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ApiError, detailCode, isRefusal } from '@/core/api';
import { sharePdf } from '@/core/files';
import { pathId } from '@/core/paths';
import { takePhoto, useRecoveredPhoto } from '@/core/photo';
import { orderFix } from '@/core/position';
import { ToldError } from '@/core/sendOnce';
import { timeLimit, within } from '@/core/timeLimit';
import type { FilePart } from '@/platform/files';
import { ask } from '@/ui/dialog';
import { detailOf } from '@/ui/errors';
import { isBadMoney } from '@/ui/numbers';
import { useAction } from '@/ui/useAction';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useStay } from '@/ui/useStay';
import { distErr } from '../errors';
import { useDepositFlowBase } from '../flow';
import {
  deleteDraftSettlement,
  EDITABLE,
  fetchSettlement,
  type SettlementDetail,
  submitSettlement,
  updateSettlement,
} from '../settlements';
import { type Counted, EMPTY, overNewer, patchOf, paymentOf, type SettleForm, toForm } from './form';
import { inMode, type LineDraft, type Mode, totalsOf } from './lines';
import { isGone, useProofs } from './useProofs';

const KEEP = 5000; // the camera does not wait longer for the draft

/** What stood in the shop before the count. */
const shelfOf = ({ lines }: SettlementDetail) =>
  JSON.stringify(
    lines.map(({ id, expected_qty, unit_price }) => [id, Number(expected_qty), Number(unit_price)]).sort(),
  );

/** What the expeditor enters for a settlement, and what can be done with it. */
export function useSettlement(loaded: SettlementDetail) {
  const { t } = useTranslation();
  const router = useRouter();
  const base = useDepositFlowBase();
  const close = useClose(base);
  const [{ settlement, nth, refilled }, keep] = useState({ settlement: loaded, nth: 0, refilled: false });
  const { id, lines, refill_locked = false } = settlement;
  const editable = EDITABLE.includes(settlement.status);

  const [mode, setMode] = useState<Mode>('sold');
  const [notice, setNotice] = useState<string | null>(null);
  const toShown = (next: SettlementDetail) => {
    const form = toForm(next);
    return { ...form, refills: form.refills || refilled };
  };
  const { form, set, touched, isChanged } = useFill(settlement, toShown, EMPTY, true);
  const { busy, error, setError, run } = useAction((e, name) => {
    const code = e instanceof ApiError ? detailCode(e.detail) : undefined;
    if (code === 'bad_warehouse') return t('cons.settle.err_extra_wh');
    if (code !== 'settlement_pending') return distErr(e, name);
    return t('mobile.field.st_pending_exists', { doc: String(detailOf(e).doc_no ?? '') });
  });
  const locked = busy !== null;
  useStay(locked && busy !== 'print');

  const refills = form.refills || refill_locked;
  const sent = useRef<SettleForm[]>([]); // since the settlement was shown, arrived or not
  /** The server knows no switch for the refill, only what is sent: without a sale it would be off. */
  const show = (next: SettlementDetail, keepsSwitch = true) => {
    sent.current = [];
    keep((now) => ({ settlement: next, nth: now.nth + 1, refilled: keepsSwitch && refills }));
  };
  useAskBack(() => editable && (isChanged() || sent.current.length > 0));

  const totals = totalsOf(settlement, form.drafts, refills, mode);
  const { paid, rest } = paymentOf(form, totals);
  const proofs = useProofs(settlement, [totals.sold, totals.returned, totals.billed, paid, rest].join(' '));
  const { files, isSigned } = proofs;
  const needsSignature = files !== null && (totals.sold > 0 || totals.returned > 0);

  // ---------------------------------------------------------------- saving and sending

  const countFault = () => {
    if (totals.unreadable) return `${totals.unreadable}: ${t('mobile.crm2.bad_number')}`;
    if (isBadMoney(form.paid)) return `${t('dist.count.paid_now')}: ${t('mobile.crm2.bad_number')}`;
    return totals.over && `${totals.over}: ${t('dist.errors.bad_sold_qty')}`;
  };
  const sendFault = () => {
    if (totals.noReason) return `${totals.noReason}: ${t('dist.count.err_reason')}`;
    if (!totals.moved && totals.refilled <= 0) return t('mobile.field.st_nothing');
    if (refills && totals.refilled > 0 && !form.source) return t('cons.settle.err_extra_wh');
    if (totals.returned > 0 && !form.returnTo) return t('dist.errors.return_location_required');
    return form.due === null || (form.due === '' && rest > 0) ? t('mobile.dist.due_required') : null;
  };
  /** With a `signal` it only keeps what was typed: what has changed meanwhile is told by the next save. */
  const save = async (counted?: Counted, signal?: AbortSignal) => {
    const isQuiet = signal !== undefined;
    try {
      const patchWith = (all: SettleForm, on: SettlementDetail, counted?: Counted) => {
        const refills = all.refills || refill_locked;
        return patchOf(on, { ...all, refills }, totalsOf(on, all.drafts, refills, mode), mode, counted);
      };
      const newest = await fetchSettlement(id, signal);
      const both = overNewer(form, settlement, newest, sent.current);
      const patch = patchWith(both, newest, counted); // what has come to the shop since was not sold
      sent.current.push(form);
      const saved = await updateSettlement(id, patch, signal);
      if (isQuiet) return saved;
      if (counted && JSON.stringify(patch) !== JSON.stringify(patchWith(form, newest, counted))) {
        show(saved); // nobody here has seen yet what a colleague has counted
        throw new ToldError(t('mobile.common.changed'));
      }
      if (shelfOf(saved) === shelfOf(settlement)) return saved;
      show(saved); // more has come to the shop since, or a price is another one
      throw new ToldError(t('dist.errors.deposit_changed'));
    } catch (e) {
      const now = isRefusal(e) ? await fetchSettlement(id).catch(() => null) : null;
      if (now && !EDITABLE.includes(now.status))
        show(now); // somebody has moved it on
      else if (now && !isQuiet && shelfOf(now) !== shelfOf(settlement)) {
        show(now); // there may be less than was counted
        throw new ToldError(t('dist.errors.deposit_changed'));
      }
      throw e;
    }
  };
  const goSign = async () => {
    await proofs.check();
    show(await save()); // the customer signs for what the server has, and the shelf may have changed since
    proofs.expect();
    router.navigate({ pathname: `${base}/sign`, params: { settlement: id } });
  };
  /** Runs it, unless what was typed stands in its way. */
  const act = (name: string, fault: string | null, work: () => Promise<unknown>) => {
    setNotice(null);
    return fault ? setError(fault) : run(name, work);
  };
  const saveDraft = () =>
    act('draft', countFault(), async () => {
      await proofs.check();
      show(await save(), false);
      setNotice(t('mobile.dist.draft_saved'));
    });
  const sendsOnceSigned = useRef(false);
  const send = () =>
    act('send', countFault() ?? sendFault(), async () => {
      const sent = await submitSettlement.settle(id); // an earlier try may have arrived
      if (sent?.record) return show(sent.record);
      if (!(await proofs.check()) && needsSignature) {
        await goSign();
        sendsOnceSigned.current = true;
        return;
      }
      await save({ counted_at: new Date().toISOString(), ...(await orderFix()) });
      const now = await submitSettlement(id);
      if (now) show(now);
    });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new list of files can bring the signature
  useEffect(() => {
    if (!sendsOnceSigned.current || !isSigned) return;
    sendsOnceSigned.current = false;
    send();
  }, [files]);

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

  // ---------------------------------------------------------------- the photo of the shelf

  const route = `${base}/settle?id=${id}`;
  const keepPhoto = (file: FilePart) => run('photo', () => proofs.keepPhoto(file));
  useRecoveredPhoto(route, (_, taken) => void keepPhoto(taken));
  const shoot = async () => {
    // The system may end the app while the camera is open: the count must not go with it.
    const keepCount = async (signal: AbortSignal) => {
      await proofs.check();
      await save(undefined, signal);
    };
    if (touched && !countFault())
      await run('photo', () =>
        within(
          KEEP,
          timeLimit(KEEP, keepCount).catch(() => {}),
        ),
      );
    const taken = await takePhoto({ route, tag: 'shelf' });
    if (taken) await keepPhoto(taken);
  };

  // ---------------------------------------------------------------- what is typed

  const change = (next: Parameters<typeof set>[0]) => {
    setNotice(null);
    set(next);
  };
  return {
    settlement,
    nth,
    editable,
    refills,
    form,
    mode,
    totals,
    proofs,
    needsSignature,
    busy,
    notice,
    close,
    change,
    saveDraft,
    send,
    remove,
    print,
    shoot,
    error: error ?? (editable && totals.over ? countFault() : null), // it can't be sent then
    sign: () => act('sign', countFault(), goSign),
    setDraft: (line: string, next: Partial<LineDraft>) =>
      change(({ drafts }) => ({ drafts: { ...drafts, [line]: { ...drafts[line], ...next } } })),
    switchMode: (next: Mode) => {
      if (next === mode) return;
      set(({ drafts }) => ({ drafts: inMode(lines, drafts, mode) }));
      setMode(next);
    },
  };
}
