import { useRoute } from '@react-navigation/native';
import { Button } from '../../../components/Button';
import { Page } from '../../../components/Page';
import { Choices } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { screen, type ViewProps } from '../../../core/Screen';
import { SettingPage } from '../../SettingPage';
import { LightModel } from './LightModel';
import { ModelSelect } from './ModelSelect';

const DONE = 'add_home_txt1';

const ModelSelectView = ({ screen: page, state: { chosen } }: ViewProps<ModelSelect>) => (
  <Page title={page.title} scrolls foot={<Button title={MessageCatalog.t(DONE)} onPress={() => page.done()} />}>
    <Choices choices={page.choices} chosen={chosen} onChoose={model => page.setState({ chosen: model })} />
  </Page>
);

const LightModelView = ({ screen: page, state: { value } }: ViewProps<LightModel>) => (
  <SettingPage page={page} title={MessageCatalog.t('mode')} action={DONE}>
    <Choices choices={page.choices} chosen={value?.pid} onChoose={pid => page.change({ pid })} />
  </SettingPage>
);

const OfOthers = screen(ModelSelect, ModelSelectView);
const OfLight = screen(LightModel, LightModelView);

export default function ModelSelectRoute() {
  const { tag } = useRoute().params as ParamsOf<'ModelSelect'>;
  return tag === 'DeviceSetting' ? <OfLight /> : <OfOthers />;
}
