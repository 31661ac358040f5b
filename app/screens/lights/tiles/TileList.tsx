import { useMemo } from 'react';
import { FlatList, type FlatListProps } from 'react-native';
import { CONTROL_HEIGHT } from '../../../components/ControlPanel';
import { Icon } from '../../../components/Icon';
import { look } from '../../../components/look';
import { SortableList } from '../../../components/SortableList';
import { SortRow } from '../../../components/SortRow';
import { AppSizes } from '../../../core/size';
import { useUnits } from '../../../mesh/devices/useUnits';
import { tileName } from './names';
import { tileState } from './tileState';
import type { TilePage } from './TilePage';
import { lookOf, tileHeight, TileView } from './TileView';
import type { LightTile } from './types';

type ListProps = Omit<FlatListProps<LightTile>, 'data' | 'renderItem'>;

/** Height of the app's bars and of the panel for the whole room. */
const ABOVE_LIST = 278;

/** Renders only the tiles near the visible ones. */
export function TileList({ page, tiles, ...list }: ListProps & { page: TilePage; tiles: LightTile[] }) {
  const offsets = useMemo(() => {
    let offset = 0;
    return tiles.map(tile => {
      const place = { length: tileHeight(tile), offset };
      offset += place.length;
      return place;
    });
  }, [tiles]);
  return (
    <FlatList
      {...list}
      data={tiles}
      keyExtractor={({ uid }) => uid}
      getItemLayout={(_, index) => ({ ...offsets[index], index })}
      renderItem={({ item }) => <TileView tile={item} actions={page} />}
      initialNumToRender={Math.ceil((AppSizes.screen.height - ABOVE_LIST) / (CONTROL_HEIGHT + look.gap))}
      // A busy phone manages two tiles per frame.
      maxToRenderPerBatch={2}
      updateCellsBatchingPeriod={16}
      windowSize={7}
    />
  );
}

/** The tiles while they are being sorted. */
export function SortedTiles({ page, tiles }: { page: TilePage; tiles: LightTile[] }) {
  return (
    <SortableList
      items={tiles}
      keyOf={({ uid }) => uid}
      nameOf={tileName}
      onMove={(from, to) => page.sorting.move(from, to)}
      renderRow={(tile, isLifted) => <SortedTile tile={tile} isLifted={isLifted} />}
    />
  );
}

function SortedTile({ tile, isLifted }: { tile: LightTile; isLifted: boolean }) {
  const { onOff } = useUnits(tileState, tile);
  return <SortRow name={tileName(tile)} icon={<Icon name={lookOf(tile).icon(tile, onOff)} size={27} />} isOffline={!tile.isGroup && !tile.isLine} isLifted={isLifted} />;
}
