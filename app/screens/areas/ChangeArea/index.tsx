import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { CopyQuestion } from '../../CopyQuestion';
import { ChangeArea } from './ChangeArea';

function ChangeAreaView({ screen: page, state: { chosen, dialog } }: ViewProps<ChangeArea>) {
  const { t } = MessageCatalog;
  const stay = () => page.setState({ dialog: undefined });
  return (
    <Page title={t('change_area')} onBack={() => page.close()} foot={<Button title={t('add_home_txt1')} onPress={() => page.move()} />}>
      <LongSection
        items={page.params.areaData} keyOf={({ uid }) => uid} nameOf={({ name }) => name}
        renderRow={area => <ListRow title={area.name} isSingle checked={area.uid === chosen} onPress={() => page.choose(area)} />}
      />
      {dialog === 'silent' && (
        <Dialog message={t('change_area_tips1')} closesOutside onClose={stay} buttons={[{ name: t('modal_txt2'), kind: 'main', onPress: () => page.close() }]} />
      )}
      {dialog === 'others' && <CopyQuestion close={() => page.close()} copy={() => page.moveOthers()} onClose={stay} />}
    </Page>
  );
}

export default screen(ChangeArea, ChangeAreaView);
