import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { SwitchChooseMusicCotrollerScene } from './SwitchChooseMusicCotrollerScene';

const { t } = MessageCatalog;

const View = ({ screen: page, state: { tracks, ticked } }: ViewProps<SwitchChooseMusicCotrollerScene>) => (
  <Page
    title={t('select_scene')} scrolls
    foot={!!tracks?.length && <Button title={t('add_home_txt1')} onPress={() => page.done()} />}
  >
    {!tracks && <WaitingRows />}
    {tracks?.length === 0 && <EmptyState />}
    <Section>
      {tracks?.map(({ musicIndex, musicSceneName }) => (
        <ListRow key={musicIndex} title={musicSceneName || String(musicIndex)} checked={musicIndex === ticked} isSingle onPress={() => page.tick(musicIndex)} />
      ))}
    </Section>
  </Page>
);

export default screen(SwitchChooseMusicCotrollerScene, View);
