import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from '@/ui/dateField';
import { businessToday } from '@/ui/days';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { FormSection } from '@/ui/form';
import { fmtDate, joined, money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { InnerRow } from '@/ui/innerRow';
import { LongPage, Rows } from '@/ui/longPage';
import { Notice } from '@/ui/notice';
import { sumMoney } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useBusinessToday } from '@/ui/useDay';
import { useRecord } from '@/ui/useRecord';
import { type BillingRun, previewBilling, runBilling } from '@/workspaces/subs/billing';
import { billedText } from '@/workspaces/subs/contract/cardParts';
import { subsErr } from '@/workspaces/subs/errors';
import { whySkipped } from '@/workspaces/subs/texts';

type Result = BillingRun & { day: string; isDry: boolean; isFound?: boolean };

/** Bills all that is due by a day, or shows what that would be. */
export default function SubsBilling() {
  const { t } = useTranslation();
  const runs = useAuthStore(({ claims }) => hasPerm(claims, 'subs.billing.run'));
  const today = useBusinessToday();
  const [chosen, setChosen] = useState(''); // nothing: today
  const [result, setResult] = useState<Result | null>(null);
  const preview = useAction(subsErr);
  const record = useRecord(null, { errorText: subsErr });
  const day = chosen || today;
  const isLater = day > today;

  const look = async () => {
    record.refuse(null);
    const day = chosen || businessToday();
    const done = await preview.run('preview', async () => {
      setResult({ ...(await previewBilling(day)), day, isDry: true });
    });
    if (!done) setResult(null);
  };
  const run = async () => {
    const day = chosen || businessToday();
    const title = t('mobile.subs4.run.do');
    if (!(await ask({ title, message: t('mobile.subs4.run.confirm', { date: fmtDate(day) }), yes: title }))) return;
    preview.setError(null);
    let answer: Result | null = null;
    await record.act('run', async () => {
      answer = { ...(await runBilling(day)), day, isDry: false };
    });
    setResult(answer);
  };
  const busy = record.busy !== null || preview.busy !== null;
  const error = record.refusal ?? preview.error;
  return (
    <View style={kit.page}>
      <LongPage
        waits={false}
        empty={null}
        head={
          <FormSection
            icon="receipt-text-clock-outline"
            title={t('mobile.subs4.billing')}
            subtitle={t('mobile.subs4.billing_sub')}
          >
            <DateField label={t('mobile.subs4.run.as_of')} value={day} onChange={setChosen} disabled={busy} />
            {isLater && runs && <Text style={kit.muted}>{t('mobile.subs4.errors.run_in_future')}</Text>}
            <Text style={kit.muted}>{t('mobile.subs4.run.hint')}</Text>
          </FormSection>
        }
      >
        {error && <ErrorLine key="error" text={error} />}
        {result && blocksOf(result, t)}
      </LongPage>
      {runs ? (
        <FooterButton
          label={t('mobile.subs4.run.do')}
          onPress={run}
          disabled={isLater}
          busy={busy}
          secondaryLabel={t('mobile.subs4.run.preview')}
          onSecondary={look}
        />
      ) : (
        <FooterButton label={t('mobile.subs4.run.preview')} onPress={look} busy={busy} />
      )}
    </View>
  );
}

type Translate = ReturnType<typeof useTranslation>['t'];

function blocksOf({ invoices, skipped, day, isDry, isFound }: Result, t: Translate) {
  const n = invoices.length;
  const none = t(isFound ? 'mobile.subs4.run.all_made' : 'mobile.subs4.run.none');
  const heading = isDry
    ? t('mobile.subs4.run.preview_n', { n, total: money(sumMoney(invoices.map(({ total }) => total))) })
    : t('mobile.subs4.run.made', { n });
  return [
    <Rows
      key="invoices"
      head={
        <>
          <Text style={kit.muted}>{`${t('mobile.subs4.run.as_of')}: ${fmtDate(day)}`}</Text>
          {n > 0 && <Text style={[kit.heading, !isDry && { color: TINT.green.fg }]}>{heading}</Text>}
        </>
      }
      rows={invoices}
      row={(invoice) => <Invoice of={invoice} />}
      empty={none}
    />,
    skipped.length > 0 && (
      <Notice key="skipped" tone="red" text={t('mobile.subs4.run.skipped')}>
        {skipped.map((one) => (
          <Text key={one.contract_id} style={kit.text}>{`${one.doc_no}: ${whySkipped(one)}`}</Text>
        ))}
      </Notice>
    ),
  ];
}

function Invoice({ of }: { of: BillingRun['invoices'][number] }) {
  const router = useRouter();
  const sees = useAuthStore(({ claims }) => hasPerm(claims, 'subs.view', 'subs.manage'));
  const { contract_id: id, doc_no, so_doc_no, rows = [], total } = of;
  return (
    <InnerRow
      title={joined(doc_no, so_doc_no)}
      value={money(total)}
      onPress={sees ? () => router.navigate({ pathname: '/subs/contracts/[id]', params: { id } }) : undefined}
    >
      {rows.map((row, i) => (
        <Text key={i} style={kit.muted}>
          {billedText(row)}
        </Text>
      ))}
    </InnerRow>
  );
}
