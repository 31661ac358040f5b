import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { screen, type ViewProps } from '../../../core/Screen';
import { OneChoice } from '../OneChoice';
import type { MusicAction } from '../pickers';

const { t } = MessageCatalog;

/** By their `BTN_FUNC_ACTION_…` numbers. */
const actions: readonly MessageKey[] = ['play', 'play_pause', 'pause', 'previous_piece', 'next_track', 'volume_up', 'volume_down'];

/** What a key does with the music. */
class SwitchChooseMusicAction extends OneChoice<MusicAction, ParamsOf<'SwitchChooseMusicAction'>> {
  state = { chosen: { musicAction: this.params.musicAction, musicActionName: this.params.musicActionName } };
}

const View = ({ screen: page, state: { chosen } }: ViewProps<SwitchChooseMusicAction>) => (
  <Page title={t('music_control')} scrolls>
    <Section>
      {actions.map((name, musicAction) => (
        <ListRow key={name} title={t(name)} checked={musicAction === chosen.musicAction} isSingle onPress={() => page.choose({ musicAction, musicActionName: t(name) })} />
      ))}
    </Section>
  </Page>
);

export default screen(SwitchChooseMusicAction, View);
