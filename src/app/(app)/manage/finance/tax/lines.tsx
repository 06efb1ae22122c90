import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { fonts } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { type DeclarationLine, fetchDeclLines } from '@/workspaces/tax/mapping';
import { LineSheet } from '@/workspaces/tax/setting/lineSheet';

/** The lines of each tax together, and which of them is its first. */
const byTax = (lines: readonly DeclarationLine[]) =>
  [...new Set(lines.map(({ tax_code }) => tax_code))].flatMap((tax) =>
    lines.filter(({ tax_code }) => tax_code === tax).map((line, i) => ({ line, first: i === 0 })),
  );

/** What the lines of the declarations are called, and their order. */
export default function DeclarationLines() {
  const { t } = useTranslation();
  const router = useRouter();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const [open, setOpen] = useState<DeclarationLine | null>(null);
  const { data, error, refreshing, reload } = useFresh(fetchDeclLines);
  return (
    <>
      <ListFrame
        items={data && byTax(data)}
        keyOf={({ line }) => line.id}
        row={({ line, first }) => (
          <View style={{ gap: 10 }}>
            {first && <SectionLabel>{codeText('tax.code.', line.tax_code)}</SectionLabel>}
            <Line line={line} onPress={edits ? () => setOpen(line) : undefined} />
          </View>
        )}
        head={
          <>
            <Text style={kit.muted}>{t('tax.lines_hint')}</Text>
            <MenuGroup>
              <MenuRow
                first
                icon="table"
                tint="blue"
                lines={2}
                title={t('mobile.tax4.forms.page_title')}
                onPress={() => router.navigate('/manage/finance/tax/forms')}
              />
            </MenuGroup>
          </>
        }
        error={error}
        errorAbove
        empty={t('mobile.mgmt.empty')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
      />
      {open && (
        <LineSheet
          line={open}
          onClose={() => setOpen(null)}
          onSaved={() => {
            setOpen(null);
            reload();
          }}
        />
      )}
    </>
  );
}

function Line({ line, onPress }: { line: DeclarationLine; onPress?: () => void }) {
  return (
    <Tap onPress={onPress} style={[kit.card, { padding: 14, gap: 3 }]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{joined(line.line_code, line.label)}</Text>
        <Text style={kit.muted}>{`#${line.sort_order}`}</Text>
      </View>
      <Text style={[kit.muted, fonts.mono]}>{line.source_key}</Text>
    </Tap>
  );
}
