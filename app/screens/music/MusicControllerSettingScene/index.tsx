import { useState } from 'react';
import { View } from 'react-native';
import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Section, SectionTitle } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { SortableList } from '../../../components/SortableList';
import { SortRow } from '../../../components/SortRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { cycleText } from '../../scenes/DynamicCycle';
import type { SceneRow } from '../../scenes/EditDynamicScene/rows';
import { itemIcon, ItemPanel } from '../../scenes/items/ItemPanel';
import { SettingPage } from '../../SettingPage';
import { MusicControllerSettingScene } from './MusicControllerSettingScene';

const { t } = MessageCatalog;

function MusicScenes({ screen: page, state: { value } }: ViewProps<MusicControllerSettingScene>) {
  const sorted = useObservable(page.sorted);
  const [open, setOpen] = useState<string>();
  const [deleting, setDeleting] = useState<SceneRow>();
  const rows = value?.rows ?? [];
  if (sorted) return <Sorting page={page} rows={sorted} />;
  return (
    <SettingPage
      page={page} title={t('scene_configuration')}
      right={rows.length > 1 && <NavButton name={t('sort')} onPress={() => page.startSorting()} />}
    >
      <Section>
        {page.hasName && value && <FieldRow name={t('scene_name')} placeholder={t('modal_txt7')} value={value.name} onChangeText={name => page.change({ name })} />}
        <ValueRow name={t('dynamic_cycle')} value={value && cycleText(value.cycleCount)} onPress={() => page.chooseCycle()} />
        <ValueRow name={t('scene_off_music')} value={value && page.nameOf(value.offSceneId)} onPress={() => page.chooseLast()} />
      </Section>
      {rows.length > 0 && <SectionTitle>{`${t('scene_number')}(${rows.length})`}</SectionTitle>}
      {rows.map(row => (
        <ItemPanel
          key={row.key} item={row} isOpen={row.key === open} onToggle={() => setOpen(row.key === open ? undefined : row.key)}
          onChange={change => page.setRow(row.key, change)} onLongPress={() => setDeleting(row)}
        />
      ))}
      {value?.isWhole && <ListRow isPanel title={t('add_scene')} icon={<Icon name="ADD_ICON" />} onPress={() => page.add()} />}
      {deleting && (
        <Dialog
          title={deleting.name} message={t('modal_txt1')} isWarning onClose={() => setDeleting(undefined)}
          onConfirm={() => {
            page.delete(deleting);
            setDeleting(undefined);
          }}
        />
      )}
    </SettingPage>
  );
}

const Sorting = ({ page, rows }: { page: MusicControllerSettingScene; rows: readonly SceneRow[] }) => (
  <Page title={t('scene_configuration')} right={<NavButton name={t('add_home_txt1')} onPress={() => page.endSorting()} />}>
    <View style={{ flex: 1, paddingTop: look.gap }}>
      <SortableList
        items={[...rows]} keyOf={({ key }) => key} nameOf={({ name }) => name} onMove={(from, to) => page.move(from, to)}
        renderRow={(row, isLifted) => <SortRow name={row.name} icon={itemIcon(row)} isLifted={isLifted} />}
      />
    </View>
  </Page>
);

export default screen(MusicControllerSettingScene, MusicScenes);
