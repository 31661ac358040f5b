import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';

/** A page to choose what starts an automation. */
class AddAutoScene extends Screen<object> {
  state = {};

  protected override mounted(): void {
    // If a timer was saved on a page above this one, this page closes too.
    this.on('gateway_scenes', () => void (this.isFocused || this.navigation.goBack()));
  }

  async chooseTime(): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser()) return;
    if (!(await HttpUtil.hasNetwork())) return;
    this.navigation.navigate('AddTimer', {});
  }
}

const View = ({ screen: page }: ViewProps<AddAutoScene>) => (
  <Page title={MessageCatalog.t('add_auto_scene')} scrolls>
    <Section>
      <ListRow title={MessageCatalog.t('location_move')} onPress={() => MeshUtil.authorityAdminOrUser()} />
      <ListRow title={MessageCatalog.t('timer')} onPress={() => void page.chooseTime()} />
    </Section>
  </Page>
);

export default screen(AddAutoScene, View);
