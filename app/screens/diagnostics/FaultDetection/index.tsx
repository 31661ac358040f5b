import { ActivityIndicator } from 'react-native';
import { EmptyState } from '../../../components/EmptyState';
import { theme } from '../../../components/look';
import { LongSection } from '../../../components/LongSection';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { Facts, groupsFact, type Fact } from '../Facts';
import { FaultDetection, type Fault } from './FaultDetection';

const factsOf = (fault: Fault): Fact[] => [
  ['Name:', fault.name], ['Room:', fault.roomName], ['Pid:', fault.pid], ['Cid:', fault.cid], ['Mac:', fault.btAddr], groupsFact(fault.group),
  ['Type:', fault.apperanceType], ['linkDownFlag:', fault.linkDownFlag], ['rebootFlag:', fault.rebootFlag],
];

function FaultDetectionView({ screen: page, state: { data, isScan } }: ViewProps<FaultDetection>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('fault_detection')}
      right={!isScan && <NavButton name={t('scan')} onPress={() => page.scan()} />}
    >
      <LongSection
        items={data}
        keyOf={({ btAddr }) => btAddr}
        renderRow={fault => <Facts facts={factsOf(fault)} />}
        empty={isScan
          ? <EmptyState text={t('scan_device_by_qr_tips6')} icon={<ActivityIndicator aria-hidden size="large" color={theme().text.common} />} />
          : <EmptyState />}
      />
    </Page>
  );
}

export default screen(FaultDetection, FaultDetectionView);
