import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { fmtDate, joined, money, NONE } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TextSheet } from '@/ui/textSheet';
import { fonts, toneOf } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import { correctEDoc, E_DOC_TONE, type EDocStep, type EDocument, eDocAction, eDocFilePath } from '../eInvoices';
import { taxErr } from '../errors';
import { FileButton } from '../fileButton';

type Props = {
  document: EDocument;
  /** The month in whose list it stands. */
  period: string;
  writes: boolean;
  reload: () => unknown;
};

/** An e-invoice that the company sends, with what can be done next. */
export function DocumentCard({ document, period, writes, reload }: Props) {
  const { t } = useTranslation();
  const { source_doc_no, amount, party_name, voen, doc_date, portal_serial, status, issues } = document;
  const again = document.resubmissions > 0 ? ` ×${document.resubmissions + 1}` : '';
  return (
    <Panel gap={4}>
      <View style={kit.row}>
        <Text style={[kit.strong, fonts.mono, kit.fill]}>{source_doc_no ?? NONE}</Text>
        <Text style={kit.amount}>{money(amount)}</Text>
      </View>
      <Text style={kit.text} numberOfLines={2}>
        {joined(party_name ?? NONE, voen)}
      </Text>
      <Text style={kit.muted}>
        {joined(fmtDate(doc_date), portal_serial && `${t('mobile.acc3.tax4.serial')}: ${portal_serial}`)}
      </Text>
      <View style={kit.wrap}>
        <Pill label={codeText('mobile.acc3.tax4.st_', status) + again} tone={toneOf(E_DOC_TONE, status)} />
        {document.kind === 'correction' && <Pill label={t('mobile.acc3.tax4.correction')} tone="orange" />}
      </View>
      {issues.length > 0 && (
        <Text style={kit.error}>
          {issues.map(({ code, message }) => codeText('mobile.acc3.tax4.issue.', code, message)).join('; ')}
        </Text>
      )}
      {document.rejection_reason && (
        <Text style={kit.error}>{`${t('mobile.acc3.tax4.rejected_reason')}: ${document.rejection_reason}`}</Text>
      )}
      {writes && <Steps document={document} period={period} reload={reload} />}
    </Panel>
  );
}

type Action = EDocStep['action'] | 'correction';
/** What leads on from a status. */
const NEXT: Partial<Record<string, readonly Action[]>> = {
  pending: ['export'],
  rejected: ['export'],
  exported: ['submit', 'accept', 'reject'],
  submitted: ['accept', 'reject'],
  accepted: ['correction'],
  not_required: ['require'],
};
const LOOK = {
  export: ['mobile.acc3.tax4.export_xml', 'purple'],
  submit: ['mobile.acc3.tax4.mark_submitted', 'blue'],
  accept: ['mobile.acc3.tax4.accepted_btn', 'green'],
  reject: ['mobile.acc3.tax4.rejected_btn', 'red'],
  correction: ['mobile.acc3.tax4.make_correction', 'orange'],
  require: ['mobile.acc3.tax4.require', 'purple'],
} as const;
/** What the portal has answered is typed first. */
const TOLD = { accept: 'mobile.acc3.tax4.serial', reject: 'mobile.acc3.tax4.rejected_reason' } as const;
type Told = keyof typeof TOLD;
const isTold = (action: Action): action is Told => action in TOLD;

function Steps({ document, period, reload }: Omit<Props, 'writes'>) {
  const { t } = useTranslation();
  const { id, status } = document;
  const { busy, act } = useRowAction(reload, { title: t('mobile.acc3.ui.error'), errorText: taxErr, row: document });
  const [asked, setAsked] = useState<Told | null>(null);

  const send = (action: Action, text: string) => {
    if (action === 'correction') return correctEDoc(document);
    if (action === 'accept') return eDocAction({ id, period, action, serial: text });
    if (action === 'reject') return eDocAction({ id, period, action, reason: text });
    return eDocAction({ id, period, action });
  };
  const take = (action: Action, text = '') =>
    act<unknown>(
      action,
      () => send(action, text),
      () => {
        setAsked(null);
        tell(t(`mobile.acc3.tax4.done_${action}`));
      },
    );

  const next = NEXT[status] ?? [];
  return (
    <View style={[kit.wrap, { marginTop: 6 }]}>
      {(status === 'exported' || status === 'submitted') && (
        <FileButton
          path={eDocFilePath(id)}
          name={`${document.source_doc_no ?? id}.xml`}
          mimeType="application/xml"
          icon="share-variant-outline"
          tone="grey"
          label="XML"
          disabled={busy !== null}
        />
      )}
      {next.map((action) => (
        <Button
          key={action}
          size="s"
          look="soft"
          tone={LOOK[action][1]}
          label={t(LOOK[action][0])}
          busy={busy === action}
          disabled={busy !== null}
          onPress={() => (isTold(action) ? setAsked(action) : take(action))}
        />
      ))}
      {next.filter(isTold).map((action) => (
        <TextSheet
          key={action}
          visible={asked === action}
          title={t(LOOK[action][0])}
          label={t(TOLD[action])}
          confirm={t(LOOK[action][0])}
          danger={action === 'reject'}
          busy={busy !== null}
          onSubmit={(text) => take(action, text)}
          onClose={() => setAsked(null)}
        />
      ))}
    </View>
  );
}
