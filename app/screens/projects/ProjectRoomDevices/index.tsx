import { Button } from '../../../components/Button';
import { deviceIcon } from '../../../components/deviceIcons';
import { Dialog } from '../../../components/Dialog';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import type { CloneSourceRow } from '../../../home/cloning/sourceRows';
import { LoadFailed } from '../../LoadFailed';
import { RunPage } from '../../run/RunPage';
import { ProjectRoomDevices } from './ProjectRoomDevices';

function SourceRow({ row, onPress }: { row: CloneSourceRow; onPress: () => void }) {
  const icon = deviceIcon(row);
  return <ListRow title={row.name} value={row.cloneName} icon={icon && <Icon name={icon} size={24} />} onPress={onPress} />;
}

function ProjectRoomDevicesView({ screen: page, state: { rows, refusal, isAsking, isBusy, run } }: ViewProps<ProjectRoomDevices>) {
  const { t } = MessageCatalog;
  const { roomName } = page.params;
  const back = () => page.navigation.goBack();
  if (run) return <RunPage run={run} title={roomName} onBack={back} />;
  return (
    <Page title={roomName} onBack={back} foot={!!rows?.length && <Button title={t('modal_txt2')} isBusy={isBusy} onPress={() => void page.confirm()} />}>
      {refusal !== undefined ? <LoadFailed reason={refusal} onRetry={() => void page.load()} /> : !rows ? <WaitingRows /> : (
        <LongSection
          items={rows}
          keyOf={({ controlId, unitIndex }) => `${controlId} ${unitIndex}`}
          nameOf={({ name }) => name}
          empty={<EmptyState />}
          renderRow={row => <SourceRow row={row} onPress={() => page.choose(row)} />}
        />
      )}
      {isAsking && <Dialog message={t('project_cloning_txt1').trim()} onClose={() => page.closeQuestion()} onConfirm={() => void page.start()} />}
    </Page>
  );
}

export default screen(ProjectRoomDevices, ProjectRoomDevicesView);
