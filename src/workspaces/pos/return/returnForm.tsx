import { useRouter } from 'expo-router';
import { useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ApiError } from '@/core/api';
import { UnsureError } from '@/core/sendOnce';
import { useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { detailOf, errorText } from '@/ui/errors';
import { FormSection, ToggleRow } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { useAction } from '@/ui/useAction';
import { useLeave } from '@/ui/useClose';
import { ManagerApprovalSheet, PasscodeSheet } from '../approvalSheets';
import { returnRight } from '../returnRight';
import { usePosSettings } from '../settings';
import { loadCurrentShift } from '../shiftStore';
import type { Sale, SaleReturn } from '../till';
import { giveBack } from './giveBack';
import { LineBlock } from './lineBlock';
import {
  type Entry,
  entriesWithout,
  everything,
  type ReturnForm as Form,
  type Gift,
  isFinanced,
  likelyMethod,
  noEntry,
  returnedBefore,
  returnFigures,
  returnInput,
  type SaleReturnInput,
} from './rules';
import { GiftBox, Refund, SaleHead } from './sections';

const TEXTS: Record<string, string> = {
  gift_note_required: 'mobile.pos2.returns.gift_note_required',
  over_return: 'mobile.pos2.returns.err_over_return',
  not_returnable: 'mobile.pos2.returns.err_not_returnable',
};
const failure = (e: unknown) =>
  errorText(e, {
    keys: (code) => [TEXTS[code] ?? '', `mobile.sales2.cr.err.${code}`],
    none: 'mobile.pos2.offline_error',
  });

type Props = {
  sale: Sale;
  returns: readonly SaleReturn[];
  /** Goods have come back, here or at a colleague's, and the form stays. */
  onBooked: () => void;
};

/** Takes goods of one sale back. */
export function ReturnForm({ sale, returns, onBooked }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const right = returnRight(
    useAuthStore((s) => s.claims),
    usePosSettings(),
  );
  const [form, setForm] = useState<Form>(() => ({
    entries: {},
    method: likelyMethod(sale),
    reason: '',
    day: '',
    gift: 'ask',
    giftNote: '',
  }));
  const shown = useRef(form);
  useLayoutEffect(() => {
    shown.current = form;
  });
  const set = (change: Partial<Form>) => setForm((now) => ({ ...now, ...change }));
  const enter = (id: string, change: Partial<Entry>) =>
    setForm((now) => ({
      ...now,
      entries: { ...now.entries, [id]: { ...noEntry, ...now.entries[id], ...change } },
    }));
  const [details, setDetails] = useState(false);
  const [exchange, setExchange] = useState(false);
  const [gifts, setGifts] = useState<Gift[] | null>(null);
  const [giftsAt, setGiftsAt] = useState<number | null>(null);
  const [passcode, setPasscode] = useState<string | null>(null);
  const [sheet, setSheet] = useState<'passcode' | 'approval' | null>(null);
  const { busy, error, run } = useAction(failure);

  const back = returnedBefore(returns);
  const { none, over, allReturned, ...sums } = returnFigures(sale, back, form.entries);
  const refund = isFinanced(sale) ? null : sums.refund;
  const needsPasscode = right === 'passcode' && passcode === null;

  /** The form goes on with what is still to come back. */
  const goOn = (lines: SaleReturn['lines']) => {
    setForm((now) => ({ ...now, entries: entriesWithout(now.entries, lines) }));
    onBooked();
  };
  /** The return that a lost answer had left open: of a sale with nothing left to return the page tells nothing more. */
  const tellEarlier = (found: SaleReturn, { refund_method }: SaleReturnInput) => {
    const done = t('mobile.pos2.returns.done_body', { doc: found.doc_no ?? '', amount: money(found.refund_amount) });
    const way = `${t('mobile.pos2.returns.refund_method')}: ${t(`mobile.pos2.returns.method_${refund_method}`)}`;
    tell(t('mobile.pos2.returns.done_title'), `${done}\n${way}`);
    goOn(found.lines);
  };
  const send = (code: string | null, approval?: string) =>
    run('return', async () => {
      const input = returnInput(sale, form, code);
      const made = await giveBack(sale.id, input, approval).catch((e) => {
        if (e instanceof UnsureError && e.reason === 'earlier') {
          tellEarlier(e.found as SaleReturn, e.sent as SaleReturnInput);
        }
        const { code: reason, gifts: named } = detailOf(e);
        if (reason === 'over_return') onBooked(); // a colleague has taken goods back
        if (reason === 'needs_manager_approval') return setSheet('approval');
        if (e instanceof ApiError && e.status === 403) setPasscode(null); // it may have been changed: it is asked for again
        if (reason === 'gift_condition_broken' || reason === 'gift_note_required') {
          setGifts((known) => (Array.isArray(named) ? named : (known ?? [])));
        }
        if (reason !== 'gift_condition_broken') throw e;
      });
      if (!made) return;
      loadCurrentShift(); // the drawer has changed
      if (JSON.stringify(returnInput(sale, shown.current, code)) === JSON.stringify(input)) {
        leave(() => router.dismissTo('/pos'));
      } else goOn(input.lines); // something was entered meanwhile
      tell(
        t('mobile.pos2.returns.done_title'),
        t(exchange ? 'mobile.pos2.returns.done_exchange' : 'mobile.pos2.returns.done_body', {
          doc: made.doc_no ?? '',
          amount: money(made.refund_amount),
        }),
      );
    });
  const decide = (gift: Form['gift']) => {
    set({ gift });
    if (gift === 'ask')
      for (const { sale_line_id, qty } of gifts ?? []) enter(sale_line_id, { qty: String(Number(qty)) });
  };
  const label = needsPasscode
    ? t('mobile.pos2.passcode.verify')
    : exchange
      ? t('mobile.pos2.returns.complete_exchange')
      : refund === null
        ? t('mobile.pos2.returns.complete_plain')
        : t('mobile.pos2.returns.complete', { amount: money(refund) });
  return (
    <>
      <FormScreen
        saveLabel={label}
        onSave={async () => (needsPasscode ? setSheet('passcode') : send(passcode))}
        saving={busy !== null}
        disabled={none || over || allReturned || right === 'none'}
        error={error}
        showAt={giftsAt}
      >
        <SaleHead sale={sale} />
        {allReturned && <Notice tone="blue" icon="check-all" text={t('mobile.pos2.returns.all_returned')} />}
        {right === 'none' && <Notice tone="orange" icon="lock-outline" text={t('mobile.pos2.returns.not_allowed')} />}
        {!allReturned && (
          <Button
            look="soft"
            icon="undo-variant"
            label={t('mobile.pos2.returns.everything')}
            onPress={() => set({ entries: everything(sale, back, form.entries) })}
          />
        )}
        <FormSection icon="package-variant" title={t('mobile.pos2.returns.lines')}>
          <ToggleRow
            title={t('mobile.pos2.returns.details')}
            subtitle={t('mobile.pos2.returns.details_sub')}
            value={details}
            onChange={setDetails}
          />
          {sale.lines.map((line) => (
            <LineBlock
              key={line.id}
              line={line}
              back={back[line.id] ?? 0}
              entry={form.entries[line.id] ?? noEntry}
              details={details}
              priced={refund !== null}
              set={(change) => enter(line.id, change)}
            />
          ))}
        </FormSection>
        {gifts && (
          <View onLayout={(e) => setGiftsAt(giftsAt ?? e.nativeEvent.layout.y)}>
            <GiftBox form={form} set={set} gifts={gifts} onDecide={decide} />
          </View>
        )}
        <Refund form={form} set={set} refund={refund} exchange={exchange} setExchange={setExchange} />
      </FormScreen>
      <PasscodeSheet
        visible={sheet === 'passcode'}
        onVerified={(code) => {
          setPasscode(code);
          setSheet(null);
          send(code);
        }}
        onClose={() => setSheet(null)}
      />
      <ManagerApprovalSheet
        visible={sheet === 'approval'}
        perm="pos.refund"
        reason={t('mobile.pos2.approval.reason_return')}
        onApproved={(token) => send(passcode, token)}
        onClose={() => setSheet(null)}
      />
    </>
  );
}
