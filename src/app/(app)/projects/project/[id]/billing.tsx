import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { pathId, query } from '@/core/paths';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { fmtDate, joined, money, unbroken } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { LongPage, Rows } from '@/ui/longPage';
import { MineAgain } from '@/ui/mineAgain';
import { Notice } from '@/ui/notice';
import { dec } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { ReportRow } from '@/ui/reportCards';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFill } from '@/ui/useFill';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { BillRow, BillTotal } from '@/workspaces/projects/bill/billRows';
import {
  asOpenNow,
  invoiceOf,
  makePicks,
  type PickedRows,
  pickedRows,
  totalOf,
  withoutBilled,
} from '@/workspaces/projects/bill/picks';
import { ratedPeople, ratesBody, ratesOf } from '@/workspaces/projects/bill/rates';
import { RatesCard } from '@/workspaces/projects/bill/ratesCard';
import { BillSummary } from '@/workspaces/projects/bill/summary';
import {
  fetchBilling,
  makePrjInvoice,
  type PrjInvoice,
  type PrjMilestone,
  saveProjectRates,
} from '@/workspaces/projects/billing';
import { projectErr } from '@/workspaces/projects/errors';
import { hrs } from '@/workspaces/projects/hours';
import { isOpenProject } from '@/workspaces/projects/rules';
import { milestoneStatusText, triggerText } from '@/workspaces/projects/texts';
import { loadProject } from '@/workspaces/projects/useProject';

const NOTHING: PickedRows = { milestones: [], changes: [], hours: [] };

export default function BillingPage() {
  const { id } = useParams<{ id: string }>();
  return <Billing key={id} id={id} />;
}

/** What a project has cost and earned, what of it is to be billed, and its invoices. */
function Billing({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const bills = useAuthStore(({ claims }) => hasPerm(claims, 'projects.billing'));
  const setsRates = useAuthStore(({ claims }) => hasPerm(claims, 'projects.time.approve', 'projects.manage'));
  const [picks] = useState(makePicks);
  const asked = useRef(NOTHING); // what the invoice is for, as the user was asked
  const load = async () => {
    const [project, billing] = await Promise.all([loadProject(id), fetchBilling(id)]);
    return { project, billing };
  };
  const record = useRecord(load, {
    errorText: projectErr,
    terms: ({ billing }, action) =>
      action === 'invoice' ? asOpenNow(asked.current, billing.billable) : ratesOf(billing),
  });
  const [ratesSaved, setRatesSaved] = useState(false);
  const rates = useFill(record.data, ({ billing }) => ratesOf(billing), {}, ratesSaved, { yields: true });
  const [invoiced, setInvoiced] = useState('');
  const { data, busy, refusal } = record;

  const saveRates = () =>
    record.act(
      'rates',
      ({ billing }) => saveProjectRates(id, ratesBody(billing, rates.form)),
      () => setRatesSaved(true),
    );
  const invoice = async () => {
    const rows = pickedRows(data?.billing.billable, picks.getState().ticks);
    const label = t('prj.time.make_invoice');
    const message = `${t('prj.time.ms_net')}: ${money(totalOf(rows))}`;
    if (!(await ask({ title: label, message, yes: label }))) return;
    asked.current = rows;
    await record.act(
      'invoice',
      async (now) => ({ now, made: await makePrjInvoice(id, invoiceOf(rows)) }),
      ({ now, made }) => {
        setInvoiced(unbroken(t('prj.time.invoice_done', { doc: made.doc_no ?? '', total: money(made.total) })));
        picks.setState({ ticks: new Map() });
        record.setData({ ...now, billing: withoutBilled(now.billing, rows) });
      },
    );
  };

  const isOpen = data !== null && isOpenProject(data.project);
  const openMilestone = (milestone?: PrjMilestone) =>
    router.navigate(
      `/projects/project/${pathId(id)}/milestone${query({ ms: milestone && JSON.stringify(milestone) })}`,
    );
  const { milestones = [], changes = [], hours = [] } = data?.billing.billable ?? {};
  const users = data?.project.users ?? {};
  return (
    <Locked on={record.sending}>
      <View style={kit.page}>
        {refusal && (
          <View style={s.error}>
            <ErrorLine text={refusal} />
          </View>
        )}
        <MineAgain inset record={rates} />
        <LongPage
          head={data && <BillSummary summary={data.billing.summary} users={users} />}
          error={record.error}
          refreshing={record.refreshing}
          onRefresh={() => record.reload(true)}
        >
          {data && (
            <>
              {setsRates && (
                <Locked on={busy !== null}>
                  <RatesCard
                    people={ratedPeople(data.project, data.billing)}
                    form={rates.form}
                    set={(change) => {
                      setRatesSaved(false);
                      rates.set(change);
                    }}
                    saving={busy === 'rates'}
                    onSave={saveRates}
                  />
                </Locked>
              )}
              <View style={kit.row}>
                <View style={kit.fill}>
                  <SectionLabel>{t('prj.time.milestones')}</SectionLabel>
                </View>
                {bills && isOpen && (
                  <Button leads size="s" look="soft" icon="plus" label={t('prj.add')} onPress={() => openMilestone()} />
                )}
              </View>
              <Rows
                rows={data.billing.milestones}
                empty={t('mobile.prj2.no_milestones')}
                row={(one, first) => (
                  <ReportRow
                    first={first}
                    title={one.name}
                    sub={milestoneText(one, t('prj.time.not_due'))}
                    subLines={4}
                    value={money(one.net)}
                    onPress={bills && isOpen && one.status === 'planned' ? () => openMilestone(one) : undefined}
                  />
                )}
                foot={<Text style={kit.muted}>{t('prj.time.budget_note')}</Text>}
              />
              {bills && (
                <>
                  <SectionLabel>{t('prj.time.to_invoice')}</SectionLabel>
                  {milestones.length > 0 && (
                    <Rows
                      title={t('prj.time.inv_ms')}
                      rows={milestones}
                      row={({ id: row, name, net, due }, first) => (
                        <BillRow
                          {...{ picks, first }}
                          group="milestones"
                          id={row}
                          text={name}
                          net={money(net)}
                          early={!due}
                        />
                      )}
                    />
                  )}
                  {changes.length > 0 && (
                    <Rows
                      title={t('prj.time.inv_changes')}
                      rows={changes}
                      row={({ id: row, doc_no, title, net }, first) => (
                        <BillRow
                          {...{ picks, first }}
                          group="changes"
                          id={row}
                          text={joined(doc_no, title)}
                          net={money(net)}
                        />
                      )}
                    />
                  )}
                  {hours.length > 0 && (
                    <Rows
                      title={t('prj.time.inv_hours')}
                      rows={hours}
                      row={({ id: row, user_id, work_date, hours: time, rate, net }, first) => (
                        <BillRow
                          {...{ picks, first }}
                          group="hours"
                          id={row}
                          text={joined(users[user_id], fmtDate(work_date), `${hrs(time)} × ${money(rate)}`)}
                          net={money(net)}
                        />
                      )}
                    />
                  )}
                  <Panel gap={10}>
                    {milestones.length + changes.length + hours.length === 0 && (
                      <Text style={kit.muted}>{t('mobile.prj2.nothing_to_bill')}</Text>
                    )}
                    <BillTotal
                      picks={picks}
                      billable={data.billing.billable}
                      busy={busy === 'invoice'}
                      onPress={invoice}
                    />
                    {!!invoiced && <Notice tone="green" icon="check-circle-outline" text={invoiced} />}
                  </Panel>
                </>
              )}
              <SectionLabel>
                {joined(
                  t('prj.time.invoices'),
                  t('prj.time.without_vat', { amount: money(data.billing.invoiced_net) }),
                )}
              </SectionLabel>
              <Rows
                rows={data.billing.invoices ?? []}
                row={(one, first) => (
                  <ReportRow
                    first={first}
                    title={joined(one.doc_no, fmtDate(one.bill_date))}
                    sub={invoiceText(one, t('prj.time.paid'))}
                    subLines={6}
                    value={money(one.total)}
                  />
                )}
              />
            </>
          )}
        </LongPage>
      </View>
    </Locked>
  );
}

const milestoneText = ({ percent, amount, trigger, due_date, status, due }: PrjMilestone, early: string) =>
  joined(
    percent ? `${dec(percent)}%` : money(amount),
    triggerText(trigger),
    due_date && fmtDate(due_date),
    milestoneStatusText(status),
    status === 'planned' && !due && early,
  );

const invoiceText = ({ lines = [], paid }: PrjInvoice, label: string) =>
  joined(...lines.map(({ text }) => text), `${label}: ${money(paid)}`);

const s = StyleSheet.create({ error: { paddingHorizontal: 16, paddingBottom: 4 } });
