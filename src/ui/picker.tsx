import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList } from 'react-native';
import { BottomSheet } from './bottomSheet';
import { FieldBox } from './fieldBox';
import { SearchBox } from './form';
import { Icon, type IconName } from './icon';
import { InnerRow } from './innerRow';
import { IconTile } from './rows';
import { colors, type Tone } from './theme';
import { useSearcher } from './useSearcher';

export type PickerOption = {
  /** Nothing is a proper choice: all, none, no owner. */
  id?: string | null;
  label: string;
  sub?: string | null;
  icon?: IconName;
  tint?: Tone;
  /** Found by the search, not shown. */
  keywords?: string | null;
};

/** Without a selection (`undefined`) no option is chosen; null chooses the option without an id. */
const isChosen = (option: PickerOption, selected: string | null | undefined) =>
  selected !== undefined && (option.id ?? null) === selected;

type PickerSheetProps = {
  visible: boolean;
  title: string;
  options: readonly PickerOption[];
  selectedId?: string | null;
  onSelect: (id: string | null) => void;
  onClose: () => void;
};

export function PickerSheet({ visible, title, options, selectedId, onSelect, onClose }: PickerSheetProps) {
  return (
    <BottomSheet visible={visible} title={title} onClose={onClose} most="75%" scroll={false}>
      <Options options={options} selectedId={selectedId} onSelect={onSelect} />
    </BottomSheet>
  );
}

const SEARCH_FROM = 6;

function Options({ options, selectedId, onSelect }: Pick<PickerSheetProps, 'options' | 'selectedId' | 'onSelect'>) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query); // what is typed shows first
  const find = useSearcher(options, (o) => [o.label, o.sub, o.keywords]);
  return (
    <>
      {options.length >= SEARCH_FROM && (
        <SearchBox placeholder={t('mobile.ui.search')} value={query} onChangeText={setQuery} />
      )}
      <FlatList
        data={find(shownQuery)}
        keyExtractor={(option) => option.id ?? ''}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item, index }) => (
          <InnerRow
            title={item.label}
            sub={item.sub ?? undefined}
            first={index === 0}
            lead={item.icon && <IconTile icon={item.icon} tint={item.tint ?? 'purple'} size={34} />}
            right={isChosen(item, selectedId) && <Icon name="check" size={22} color={colors.primary} />}
            onPress={() => onSelect(item.id ?? null)}
          />
        )}
      />
    </>
  );
}

/** Whether a sheet is open, as `useState` has it. */
export type Opening = readonly [boolean, (open: boolean) => void];

type SelectFieldProps = {
  title: string;
  /** The title also stands above the field. */
  captioned?: boolean;
  required?: boolean;
  icon?: IconName;
  options: readonly PickerOption[];
  selectedId?: string | null;
  onSelect: (id: string | null) => void;
  placeholder?: string;
  disabled?: boolean;
  /** For a field that another one may replace while its sheet is open. */
  opening?: Opening;
};

export function SelectField({ title, icon, options, selectedId, onSelect, placeholder, ...p }: SelectFieldProps) {
  const own = useState(false);
  const [open, setOpen] = p.opening ?? own;
  return (
    <>
      <FieldBox
        name={title}
        label={p.captioned ? title : undefined}
        required={p.required}
        text={options.find((option) => isChosen(option, selectedId))?.label}
        placeholder={placeholder}
        icon={icon}
        end="chevron-down"
        disabled={p.disabled}
        onPress={() => setOpen(true)}
      />
      <PickerSheet
        visible={open}
        title={title}
        options={options}
        selectedId={selectedId}
        onSelect={(id) => {
          onSelect(id);
          setOpen(false);
        }}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

/** The choices, and the document's own one when the list lacks it: an inactive or a closed one, or one further on. */
export const withOwn = (options: readonly PickerOption[], id: string | null | undefined, label?: string | null) =>
  !id || options.some((option) => option.id === id) ? [...options] : [...options, { id, label: label || '—' }];
