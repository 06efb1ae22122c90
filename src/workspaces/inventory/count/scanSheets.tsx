import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { qty, uom } from '@/ui/format';
import { DecimalField } from '@/ui/numberField';
import { ScanInput, scanFeedback } from '@/ui/scan';
import { returnScanFocus } from '@/ui/scanFocus';
import { useStrayCodes } from '@/ui/strayCodes';
import { kit } from '@/ui/styles';
import { isBlank, parseNum } from './rows';
import type { CountItem } from './session';

/** A product about to be added, with what is counted of it so far. */
export type Prompt = { item: CountItem; code: string | null; current: number };

type PromptProps = {
  prompt: Prompt | null;
  /** The next piece waits until this one is answered. */
  onScan: (code: string) => void;
  onConfirm: (delta: number) => void;
  onClose: () => void;
};

/** Asks how much of a product to add. */
export function PromptSheet({ prompt, ...answer }: PromptProps) {
  return (
    <BottomSheet visible={prompt !== null} title={prompt?.item.name} onClose={answer.onClose}>
      {prompt && <Quantity {...prompt} {...answer} />}
    </BottomSheet>
  );
}

function Quantity({ item, current, onScan, onConfirm, onClose }: Omit<Prompt, 'code'> & Omit<PromptProps, 'prompt'>) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  useStrayCodes(true, (code) => {
    scanFeedback();
    onScan(code);
  });
  const wrong = text.trim() !== '' && isBlank(text);
  const confirm = () => {
    if (!wrong) onConfirm(parseNum(text));
  };
  return (
    <>
      <Text style={kit.text}>{`${t('mobile.count.current_count')}: ${qty(current)} ${uom(item.unit)}`.trim()}</Text>
      <DecimalField
        accessibilityLabel={t('mobile.count.qty_to_add_placeholder')}
        placeholder={t('mobile.count.qty_to_add_placeholder')}
        value={text}
        onChange={setText}
        fault={wrong ? t('mobile.crm2.bad_number') : null}
        autoFocus
        returnKeyType="done"
        submitBehavior="submit"
        blurOnSubmit={false} // the same for a browser
        onSubmitEditing={() => {
          confirm();
          returnScanFocus();
        }}
      />
      <SheetFoot>
        <View style={kit.row}>
          <Button look="soft" size="l" label={t('mobile.ui.cancel')} onPress={onClose} style={kit.fill} />
          <Button size="l" label={t('mobile.count.add_to_count')} disabled={wrong} onPress={confirm} style={kit.fill} />
        </View>
      </SheetFoot>
    </>
  );
}

type UnknownProps = {
  code: string | null;
  busy: boolean;
  /** Whoever scans doesn't look at the phone: the next pieces wait until the question is answered. */
  onScan: (code: string) => void;
  onAdd: () => void;
  onCount: () => Promise<void>;
  onSkip: () => void;
  /** Closed without an answer. */
  onClose: () => void;
};

/** What to do with a piece whose barcode no product has. */
export function UnknownSheet({ code, busy, onScan, onAdd, onCount, onSkip, onClose }: UnknownProps) {
  const { t } = useTranslation();
  return (
    <BottomSheet
      visible={code !== null}
      title={t('mobile.stock_counts.unknown_title')}
      onClose={() => {
        if (!busy) onClose();
      }}
      foot={
        <>
          <Button size="l" label={t('mobile.stock_counts.add_product')} disabled={busy} onPress={onAdd} />
          <Button
            size="l"
            look="soft"
            spin="label"
            label={t('mobile.stock_counts.count_unknown')}
            busy={busy}
            onPress={onCount}
          />
          <Button size="l" look="line" label={t('mobile.stock_counts.cancel')} disabled={busy} onPress={onSkip} />
        </>
      }
    >
      <Text style={kit.text}>{t('mobile.stock_counts.unknown_message', { barcode: code ?? '' })}</Text>
      <ScanInput
        noKeyboard
        placeholder={t('mobile.count.scan_label')}
        onScan={(next) => {
          scanFeedback();
          onScan(next);
        }}
      />
    </BottomSheet>
  );
}
