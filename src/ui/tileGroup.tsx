import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { ActionGrid, ActionTile, type HubItem } from './hub';
import { SectionLabel } from './rows';

/** `at`: the path whose rights open the tile, where it is not its own. */
type Tile = Pick<HubItem, 'icon' | 'title' | 'perms' | 'badge'> & { to: string; at?: string };

/** Tiles that this user may open; without any the group is not there. */
export function TileGroup({ label, tiles }: { label?: string; tiles: Tile[] }) {
  const allowed = useMenuAllowed();
  const claims = useAuthStore((session) => session.claims);
  const shown = tiles.filter(({ to, at = to, perms = [] }) => allowed(at) && hasPerm(claims, ...perms));
  if (shown.length === 0) return null;
  return (
    <>
      {label && <SectionLabel>{label}</SectionLabel>}
      <ActionGrid>
        {shown.map(({ to, icon, title, badge }) => (
          <ActionTile key={to} icon={icon} label={title} to={to as HubItem['href']} badge={badge} />
        ))}
      </ActionGrid>
    </>
  );
}

export const tile = (to: string, icon: Tile['icon'], title: string, ...perms: string[]): Tile => ({
  to: `/manage/${to}`,
  icon,
  title,
  perms,
});
