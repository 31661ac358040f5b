import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { Screen, screen, type ViewProps } from '../../../core/Screen';

/** Which music system a key drives. */
class SwitchChooseMusicDevice extends Screen<{ chosen?: string }, ParamsOf<'SwitchChooseMusicDevice'>> {
  state = { chosen: this.params.musicDeviceId };

  done(): void {
    this.params.callback(this.state.chosen);
    this.navigation.goBack();
  }
}

const View = ({ screen: page, state: { chosen } }: ViewProps<SwitchChooseMusicDevice>) => (
  <Page
    title={MessageCatalog.t('music_control')} scrolls
    foot={<Button title={MessageCatalog.t('add_home_txt1')} onPress={() => page.done()} />}
  >
    <Section>
      {page.params.musicDevices.map(({ uuid, name }) => (
        <ListRow key={uuid} title={name} checked={uuid === chosen} isSingle onPress={() => page.setState({ chosen: uuid })} />
      ))}
    </Section>
  </Page>
);

export default screen(SwitchChooseMusicDevice, View);
