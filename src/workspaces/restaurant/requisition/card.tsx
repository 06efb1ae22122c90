import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChoiceChips } from '@/ui/form';
import { fmtDate, NONE, serverQty, uom } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Tone, toneOf } from '@/ui/theme';
import { ChoiceField } from '@/workspaces/manufacturing/choiceField';
import { REQ_STATUSES, type ReqStatus, type Requisition } from '../requisitions';

const TONES: Partial<Record<string, Tone>> = {
  submitted: 'blue',
  approved: 'purple',
  ordered: 'orange',
  received: 'green',
  rejected: 'red',
};
export const reqStatusText = (status: string) => codeText('mobile.rest2.req.status.', status);

type ManagerProps = {
  req: Requisition;
  supplier: string | null;
  onSupplier: (id: string) => void;
  onMove: (status: ReqStatus) => void;
  onBuy: () => void;
  /** Its purchase order is being made. */
  buying: boolean;
  disabled: boolean;
};

/** What somebody asks to be bought; a manager's has his controls below. */
export function RequisitionCard({ req, children }: { req: Requisition; children?: ReactNode }) {
  const { t } = useTranslation();
  const { doc_no, status, needed_by, note, lines } = req;
  return (
    <Panel title={doc_no || NONE} right={<Pill label={reqStatusText(status)} tone={toneOf(TONES, status)} />}>
      {needed_by && <Text style={kit.muted}>{`${t('mobile.rest2.req.needed_by')}: ${fmtDate(needed_by)}`}</Text>}
      <Text style={kit.text}>
        {lines.map((line) => `${serverQty(line.qty)} ${uom(line.uom)} ${line.product_name || NONE}`).join(', ')}
      </Text>
      {note ? <Text style={kit.muted}>{note}</Text> : null}
      {children}
    </Panel>
  );
}

/** Moves a requisition on, or buys what it asks for. */
export function ManagerControls({ req, supplier, onSupplier, onMove, onBuy, buying, disabled }: ManagerProps) {
  const { t } = useTranslation();
  const { status } = req;
  return (
    <>
      <ChoiceChips
        options={REQ_STATUSES.filter((other) => other !== status)}
        selected={null}
        onSelect={onMove}
        labelOf={reqStatusText}
        disabled={disabled}
      />
      {['submitted', 'approved'].includes(status) && (
        <View style={[kit.divided, { gap: 8, paddingTop: 10 }]}>
          <Text style={kit.muted}>{t('mobile.rest2.req.to_po')}</Text>
          <ChoiceField
            from="suppliers"
            title={t('mobile.rest2.req.supplier')}
            value={supplier}
            onChange={(id) => id && onSupplier(id)}
            disabled={disabled}
          />
          <Button
            icon="file-document-outline"
            label={t('mobile.rest2.req.create_po')}
            onPress={onBuy}
            busy={buying}
            disabled={disabled}
          />
        </View>
      )}
    </>
  );
}
