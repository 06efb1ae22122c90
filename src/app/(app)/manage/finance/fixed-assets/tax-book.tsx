import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ask, tell } from '@/ui/dialog';
import { Locked } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useRecord } from '@/ui/useRecord';
import { faErr } from '@/workspaces/assets/errors';
import { AssetReport } from '@/workspaces/assets/report/report';
import { asCard, type Slice } from '@/workspaces/assets/report/slices';
import {
  closeFaTaxYear,
  fetchFaTaxBook,
  saveFaTaxChoice,
  type TaxBook,
  type TaxGroup,
  taxBookReport,
} from '@/workspaces/assets/taxBook';
import { GroupAsset, GroupChoice, GroupFigures } from '@/workspaces/assets/taxYear/group';
import { choiceOf, closedWith, type Inputs, inputsOf, isUnsaved } from '@/workspaces/assets/taxYear/rules';
import { YearSums } from '@/workspaces/assets/taxYear/sums';
import { taxGroupName } from '@/workspaces/assets/texts';

type Item = { group: TaxGroup } | { choice: TaxGroup } | { asset: TaxGroup['assets'][number] };

/** Each group of the year; one of them can be opened. */
const slicesOf = (groups: TaxGroup[], open: string | null): Slice<Item>[] =>
  groups.flatMap((group) => {
    const id = group.group;
    const figures = { key: id, group };
    if (id !== open) return asCard<Item>([figures]);
    const assets = group.assets.map((asset) => ({ key: `${id} ${asset.id}`, asset }));
    return asCard<Item>([figures, { key: `${id} choice`, choice: group }, ...assets]);
  });

/** The depreciation that the tax rules allow, year by year. */
export default function TaxBookScreen() {
  const { t } = useTranslation();
  const runs = useAuthStore(({ claims }) => hasPerm(claims, 'fixed_assets.run'));
  const current = Number(useToday().slice(0, 4));
  const [year, setYear] = useState(current);
  const [open, setOpen] = useState<string | null>(null);
  /** By year and group, until they are saved. */
  const [typed, setTyped] = useState<Record<string, Partial<Inputs>>>({});
  const at = (group: string) => `${year} ${group}`;

  const book = useRecord(() => fetchFaTaxBook(year), {
    question: String(year),
    errorText: faErr,
    title: t('mobile.mgmt.save_failed'),
    terms: (now, action) => {
      if (action === 'close') return closedWith(now);
      const group = now.groups.find((one) => one.group === action);
      return group ? inputsOf(group) : null;
    },
  });
  const { data, busy, act } = book;

  const save = async (id: string) => {
    const mine = typed[at(id)];
    let saved = false;
    await act(
      id,
      async (now) => {
        const group = now.groups.find((one) => one.group === id);
        if (group) await saveFaTaxChoice(year, id, choiceOf(group, { ...inputsOf(group), ...mine }));
      },
      () => {
        saved = true;
      },
    );
    if (saved) setTyped(({ [at(id)]: _, ...others }) => others); // by now the book has it
  };
  const draw = (item: Item) => {
    if ('asset' in item) return <GroupAsset asset={item.asset} />;
    const group = 'group' in item ? item.group : item.choice;
    const id = group.group;
    const mine = typed[at(id)];
    if ('group' in item) {
      const isOpen = id === open;
      return (
        <GroupFigures
          group={group}
          year={year}
          open={isOpen}
          unsaved={isUnsaved(group, mine)}
          onPress={() => setOpen(isOpen ? null : id)}
        />
      );
    }
    const change = (more: Partial<Inputs>) => setTyped((all) => ({ ...all, [at(id)]: { ...all[at(id)], ...more } }));
    return (
      <Locked on={busy !== null}>
        <GroupChoice
          group={group}
          inputs={{ ...inputsOf(group), ...mine }}
          onChange={runs && !group.locked ? change : undefined}
          busy={busy === id}
          onSave={() => save(id)}
        />
      </Locked>
    );
  };
  return (
    <KeyboardRoom style={kit.fill}>
      <AssetReport
        hint={t('mobile.fa3.tb.hint')}
        filters={
          <ChipSet
            tabs
            look="tint"
            options={Array.from({ length: 6 }, (_, i) => current + 1 - i)}
            value={year}
            onChange={setYear}
            disabled={busy !== null}
          />
        }
        path={taxBookReport(year)}
        file={`vergi-amortizasiyasi-${year}`}
        answer={book}
        head={
          data && (
            <YearState
              book={data}
              year={year}
              unsaved={data.groups.filter((group) => isUnsaved(group, typed[at(group.group)]))}
              closes={runs}
              busy={busy === 'close'}
              onClose={() =>
                act(
                  'close',
                  () => closeFaTaxYear(year),
                  () => tell(t('mobile.fa3.tb.closed_ok')),
                )
              }
            />
          )
        }
        empty={t('mobile.fa3.tb.empty')}
        slices={slicesOf(data?.groups ?? [], open)}
        row={draw}
        foot={data && <YearSums book={data} year={year} />}
      />
    </KeyboardRoom>
  );
}

type StateProps = {
  book: TaxBook;
  year: number;
  /** Groups with something typed that the book doesn't have yet. */
  unsaved: TaxGroup[];
  closes: boolean;
  busy: boolean;
  onClose: () => Promise<unknown>;
};

/** Whether the year is closed, and what stands in the way of that. */
function YearState({ book, year, unsaved, closes, busy, onClose }: StateProps) {
  const { t } = useTranslation();
  const { locked, previous_year_open: waits, groups } = book;
  const label = t('mobile.fa3.tb.close');
  const close = async () => {
    if (await ask({ title: label, message: t('mobile.fa3.tb.close_confirm', { year }), yes: label, danger: true }))
      await onClose();
  };
  return (
    <>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Pill tone={locked ? 'green' : 'grey'} label={t(locked ? 'mobile.fa3.tb.locked' : 'mobile.fa3.tb.draft')} />
        </View>
        {closes && !locked && (
          <Button
            size="s"
            icon="lock-outline"
            label={label}
            busy={busy}
            disabled={waits || groups.length === 0 || unsaved.length > 0}
            onPress={close}
          />
        )}
      </View>
      {waits && <Notice tone="orange" text={t('mobile.fa3.tb.previous_open', { year: year - 1 })} />}
      {unsaved.length > 0 && (
        <Text style={kit.muted}>
          {t('mobile.fa3.tb.unsaved_hint', { groups: unsaved.map(({ group }) => taxGroupName(group)).join(', ') })}
        </Text>
      )}
    </>
  );
}
