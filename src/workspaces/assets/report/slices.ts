import type { Amount } from '@/core/amount';

type Figure = { id: string; label: string; value: Amount };
/** A card of a report, with figures that open the assets behind them. */
export type Part = {
  id: string;
  title: string;
  groups: { title?: string; figures: Figure[] }[];
  total?: Amount;
  /** The ids of the assets behind each figure. */
  assets: Partial<Record<string, readonly string[]>>;
};
export type Chosen = { part: string; figure: string };
type Asset = { asset_id: string };

/** What a long list draws of a card at a time, whether it begins the card, and whether it ends it. */
export type Slice<S> = S & { key: string; first: boolean; last: boolean };
/** The slices of one card. */
export const asCard = <S extends object>(slices: (S & { key: string })[]): Slice<S>[] =>
  slices.map((slice, i) => ({ ...slice, first: i === 0, last: i === slices.length - 1 }));

export type DrillSlice<A> =
  | { title: string }
  | { group: Part['groups'][number]; part: string }
  | { opened: string; many: number }
  | { asset: A; figure: string }
  | { total: Amount };

/** The cards, with the assets of the chosen figure right below its group. */
export function drillSlices<A extends Asset>(parts: Part[], details: readonly A[], chosen: Chosen | null) {
  const behind = (part: Part, group: Part['groups'][number]) => {
    const figure = chosen?.part === part.id && group.figures.find(({ id }) => id === chosen.figure);
    if (!figure) return [];
    const ids = new Set(part.assets[figure.id]);
    const assets = details.filter(({ asset_id }) => ids.has(asset_id));
    return [
      { key: `${part.id} opened`, opened: figure.label, many: assets.length },
      ...assets.map((asset) => ({ key: `${part.id} ${asset.asset_id}`, asset, figure: figure.id })),
    ];
  };
  return parts.flatMap((part) =>
    asCard<DrillSlice<A>>([
      { key: part.id, title: part.title },
      ...part.groups.flatMap((group, i) => [{ key: `${part.id} ${i}`, group, part: part.id }, ...behind(part, group)]),
      ...(part.total === undefined ? [] : [{ key: `${part.id} total`, total: part.total }]),
    ]),
  );
}
