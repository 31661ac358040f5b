import { useRoute } from '@react-navigation/native';
import { Button } from '../../../components/Button';
import { Page } from '../../../components/Page';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { screen, type ViewProps } from '../../../core/Screen';
import { CopyQuestion } from '../../CopyQuestion';
import { SettingPage } from '../../SettingPage';
import { EditTime } from './EditTime';
import { FadeTime } from './FadeTime';
import { Times } from './Times';

const DONE = 'add_home_txt1';

const EditTimeView = ({ screen: page, state: { ms, isAsking } }: ViewProps<EditTime>) => (
  <Page title={page.params.title} scrolls foot={<Button title={MessageCatalog.t(DONE)} onPress={() => page.done()} />}>
    <Times ms={ms} hasDefault onChange={chosen => page.setState({ ms: chosen })} />
    {isAsking && <CopyQuestion close={() => page.close()} copy={() => page.copy()} onClose={() => page.setState({ isAsking: false })} />}
  </Page>
);

const FadeTimeView = ({ screen: page, state: { value } }: ViewProps<FadeTime>) => (
  <SettingPage page={page} title={page.params.title} action={DONE}>
    <Times ms={value?.ms} onChange={ms => page.change({ ms })} />
  </SettingPage>
);

const OfScene = screen(EditTime, EditTimeView);
const OfLamp = screen(FadeTime, FadeTimeView);

export default function EditTimeRoute() {
  const { tag } = useRoute().params as ParamsOf<'EditTime'>;
  return tag === 'DeviceSetting' ? <OfLamp /> : <OfScene />;
}
