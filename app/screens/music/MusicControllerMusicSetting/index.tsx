import { useState } from 'react';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { PickerSheet } from '../../../components/PickerSheet';
import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { MusicControllerMusicSetting } from './MusicControllerMusicSetting';

const { t } = MessageCatalog;

const counts = Array.from({ length: 10 }, (_, index) => String(index + 1));

function View({ screen: page, state: { names } }: ViewProps<MusicControllerMusicSetting>) {
  const { list } = useObservable(page.settings.values);
  const [isChoosing, setChoosing] = useState(false);
  const close = () => setChoosing(false);
  return (
    <Page title={t('scene_configuration')} scrolls>
      <Section note={t('music_controller_tips2')}>
        <ValueRow name={t('scene_number')} value={list && String(list.count)} onPress={() => setChoosing(true)} />
      </Section>
      <Section title={list && list.tracks.length > 1 ? t('scene_number') : undefined}>
        {list?.tracks.map(track => <ListRow key={track} title={String(track)} value={names[track]} onPress={() => page.open(track)} />)}
      </Section>
      {isChoosing && (
        <PickerSheet
          title={t('scene_number')}
          columns={[{ name: t('scene_number'), labels: counts, value: Math.max(list!.count - 1, 0) }]}
          onClose={close}
          onConfirm={([place]) => {
            close();
            void page.settings.change('list', { count: place + 1 });
          }}
        />
      )}
    </Page>
  );
}

export default screen(MusicControllerMusicSetting, View);
