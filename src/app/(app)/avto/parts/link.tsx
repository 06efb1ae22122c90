import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChoiceChips, GoodsSearchBox } from '@/ui/form';
import { joined, NONE } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { colors } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { addPartLink, searchParts } from '@/workspaces/avto/parts';
import { avtoPartsErr } from '@/workspaces/avto/partsErrors';

const KINDS = ['analogue', 'supersession'] as const;
const LEAST = 2;

export default function PartLink() {
  const { id = '' } = useParams();
  return <LinkForm key={id} id={id} />;
}

/** Links another part to this one: what can stand in for it, or what replaces it. */
function LinkForm({ id }: { id: string }) {
  const { t, i18n } = useTranslation();
  const close = useClose(`/avto/parts/${encodeURIComponent(id)}`);
  const [kind, setKind] = useState<(typeof KINDS)[number]>('analogue');
  const [query, setQuery] = useState('');
  const [tries, setTries] = useState(0);
  const record = useRecord(null, { errorText: avtoPartsErr });
  const typed = query.trim();
  const asks = typed.length >= LEAST;
  const found = useAnswer(
    async () => (await searchParts({ q: typed, with_analogues: false })).rows.filter((part) => part.id !== id),
    asks ? JSON.stringify([typed, i18n.language, tries]) : null,
    { wait: 350, keep: true, errorText: avtoPartsErr },
  );
  const link = (other: string) => record.act('link', () => addPartLink(id, other, kind), close);
  return (
    <Locked on={record.sending}>
      <ListFrame
        items={found.data ?? []}
        keyOf={(part) => part.id}
        gap={0}
        row={({ id: other, name, part_brand, main_number }) => (
          <InnerRow
            title={name}
            sub={joined(part_brand, main_number) || NONE}
            right={<Icon name="link-variant" size={22} color={colors.primary} />}
            onPress={() => link(other)}
          />
        )}
        error={record.refusal}
        errorAbove
        empty={asks && !found.busy && !found.error ? t('mobile.avto2.no_parts_found') : null}
        head={
          <>
            <ChoiceChips
              label={t('mobile.avto2.link_kind')}
              options={KINDS}
              selected={kind}
              onSelect={setKind}
              labelOf={(one) => t(one === 'analogue' ? 'partsA.rel_analogue' : 'partsA.rel_replacement')}
            />
            <GoodsSearchBox autoFocus placeholder={t('partsA.find_ph')} value={query} onChangeText={setQuery} />
            {(found.busy || record.sending) && <PageState inline />}
            {found.error && !found.busy && (
              <PageState inline error={found.error} onRetry={() => setTries((n) => n + 1)} />
            )}
          </>
        }
      />
    </Locked>
  );
}
