import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fetchWarehouses } from '@/core/company/places';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { fmtDate, joined, money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { LineForm } from '@/ui/lineForm';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Pill, SectionLabel } from '@/ui/rows';
import { AuthImage } from '@/ui/serverFiles';
import { kit } from '@/ui/styles';
import { statusTone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { Sending } from '@/ui/working';
import { fetchPayDesks } from '@/workspaces/finance/receipts';
import { GoesBack } from '../goesBack';
import { attachmentFilePath, type SettlementDetail, type SettlementLine } from '../settlements';
import { shownFigures } from './figures';
import { LineCard } from './lineCard';
import { draftOf, refillOf, split } from './lines';
import { PaymentCard } from './paymentCard';
import { RefillFoot, RefillHead, RefillRow } from './refill';
import { ResultCard, StatusBanner } from './resultCard';
import { SignBox } from './signBox';
import { useSettlement } from './useSettlement';

const MODES = ['sold', 'shelf'] as const;

/** What the long page is made of, so that only what is in view is drawn. */
type Part = { key: string; line: SettlementLine; of: 'count' | 'refill' } | { key: string; line: null };

const loadedRows = <T,>({
  data,
  error,
  reload,
}: Pick<ReturnType<typeof useFresh<T[]>>, 'data' | 'error' | 'reload'>) => ({
  rows: data ?? [],
  retry: error ? () => reload() : undefined,
});

export function SettlementForm({ loaded }: { loaded: SettlementDetail }) {
  const { t } = useTranslation();
  const work = useSettlement(loaded);
  const { settlement, editable, refills, form, mode, totals, busy, setDraft } = work;
  const { files, photo, signature, isSigned } = work.proofs;
  const warehouses = loadedRows(useFresh(fetchWarehouses));
  const desks = loadedRows(useFresh(fetchPayDesks));
  const { id, lines, status, refill_locked = false } = settlement;
  const approval = settlement.approval_required !== false;
  const locked = busy !== null;
  const shown = shownFigures(settlement, form, totals, editable);

  const figuresOf = (line: SettlementLine) => {
    const draft = form.drafts[line.id] ?? draftOf(line);
    const sold = editable ? split(line, draft, mode).sold : numberOf(line.sold_qty);
    return {
      draft,
      sold,
      refill: editable ? refillOf(draft, sold, { refill_locked, refills }) : numberOf(line.extra_qty),
    };
  };
  const card = { settlement, form, shown, editable, onChange: work.change };
  const refilled = editable ? (refills ? lines : []) : lines.filter((line) => numberOf(line.extra_qty) > 0);
  const parts: Part[] = [
    ...lines.map((line) => ({ key: line.id, line, of: 'count' as const })),
    { key: 'payment', line: null },
    ...refilled.map((line) => ({ key: `refill ${line.id}`, line, of: 'refill' as const })),
  ];
  const payment = (
    <View style={s.column}>
      {photo && <AuthImage path={attachmentFilePath({ settlement: id }, photo.id)} style={s.photo} />}
      {editable && files && (
        <Button
          look={photo ? 'soft' : 'line'}
          icon="camera-outline"
          label={t(photo ? 'mobile.dist.retake' : 'mobile.dist.add_photo')}
          busy={busy === 'photo'}
          onPress={work.shoot}
        />
      )}
      <SectionLabel>{t('mobile.dist.payment_label', { amount: money(shown.billed) })}</SectionLabel>
      <PaymentCard key={work.nth} {...card} desks={desks} warehouses={warehouses} />
      {(editable || shown.refilled > 0 || settlement.extra_placement_no) && <RefillHead {...card} />}
    </View>
  );
  const row = (part: Part) => {
    if (!part.line) return payment;
    const { line, of } = part;
    const { draft, sold, refill } = figuresOf(line);
    if (of === 'count') {
      return (
        <LineCard line={line} draft={draft} mode={mode} editable={editable} approval={approval} onChange={setDraft} />
      );
    }
    return (
      <RefillRow
        line={line}
        sold={sold}
        refill={refill}
        extra={draft.extra}
        byRule={refill_locked}
        fixed={!editable || refill_locked}
        onChange={setDraft}
      />
    );
  };
  return (
    <Sending value={locked}>
      <LineForm
        key={String(editable)} // once sent, its banner is in view
        lines={parts}
        row={row}
        head={
          <>
            <Text style={[kit.muted, s.store]} numberOfLines={1}>
              {joined(settlement.location_name, settlement.customer_name)}
            </Text>
            <View style={kit.row}>
              <Text style={[kit.heading, kit.fill]}>
                {`${settlement.doc_no || '—'} · ${fmtDate(settlement.settlement_date)}`}
              </Text>
              <Pill
                label={codeText('cons.status.', status)}
                tone={statusTone(status === 'pending_approval' ? 'pending' : status)}
              />
            </View>
            <StatusBanner
              settlement={settlement}
              editable={editable}
              printing={busy === 'print'}
              onPrint={work.print}
            />
            <GoesBack settlement={settlement} due={shown.billed} />
          </>
        }
        add={
          <>
            {editable && (
              <>
                <Text style={kit.muted}>{t(`mobile.dist.hint_${mode}`)}</Text>
                <ChipSet
                  options={MODES}
                  value={mode}
                  onChange={work.switchMode}
                  labelOf={(one) => t(`mobile.dist.mode_${one}`)}
                  look="segment"
                  tabs
                />
              </>
            )}
            <SectionLabel>{t('mobile.dist.in_deposit', { n: lines.length })}</SectionLabel>
          </>
        }
        empty=""
        end={
          <>
            <RefillFoot {...card} warehouses={warehouses} />
            {['draft', 'rejected', 'pending_approval'].includes(status) && (
              <ResultCard settlement={settlement} shown={shown} refills={refills} />
            )}
            {files && (editable || signature) && (
              <SignBox
                settlement={settlement}
                signature={editable && !isSigned ? undefined : signature}
                onPress={editable ? work.sign : undefined}
                needed={work.needsSignature}
              />
            )}
            {status === 'draft' && (
              <Button
                label={t('mobile.field.delete_draft')}
                icon="trash-can-outline"
                onPress={work.remove}
                look="line"
                tone="red"
                size="l"
              />
            )}
          </>
        }
        error={work.error}
        button={
          editable ? (
            <>
              {work.notice && (
                <View style={s.notice}>
                  <Notice tone="green" text={work.notice} />
                </View>
              )}
              <FooterButton
                label={t(approval ? 'cons.settle.submit' : 'dist.count.send_post')}
                onPress={work.send}
                busy={locked}
                disabled={totals.over !== null}
                secondaryLabel={t('mobile.dist.draft_btn')}
                onSecondary={work.saveDraft}
              />
            </>
          ) : (
            <FooterButton label={t('mobile.ui.close')} onPress={work.close} />
          )
        }
      />
    </Sending>
  );
}

const s = StyleSheet.create({
  store: { textAlign: 'center' },
  column: { gap: 10 },
  notice: { paddingHorizontal: 16, paddingVertical: 8 },
  photo: { height: 200, borderRadius: 14, overflow: 'hidden' },
});
