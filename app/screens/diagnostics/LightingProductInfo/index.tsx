import { Dialog } from '../../../components/Dialog';
import { FactRow } from '../../../components/FactRow';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { Section, SectionTitle } from '../../../components/Section';
import { UNREAD } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { LightingProductInfo } from './LightingProductInfo';

function LightingProductInfoView({ screen: page, state }: ViewProps<LightingProductInfo>) {
  const { t } = MessageCatalog;
  const { name, btAddr, version } = page.params;
  const { rssi, currentTime, runningTime, changeHistoryData: data, sceneList, sceneId } = state;
  const head = (
    <>
      <Section>
        <FactRow name="RSSI" value={rssi} />
        <FactRow name={t('current_time')} value={currentTime || UNREAD} />
        {page.hasHistory && <FactRow name={t('running_time')} value={runningTime || UNREAD} />}
        {page.hasHistory && (
          <ListRow
            title={t('last_open_method')}
            subtitle={data[data.length - 1]?.info ?? UNREAD}
            onPress={() => page.navigation.navigate('LightChangeHistoryData', { name, data })}
          />
        )}
        <FactRow name={t('current_version')} value={version} />
        <FactRow name={t('address')} value={btAddr} />
      </Section>
      <SectionTitle>{t('scene_configuration')}</SectionTitle>
    </>
  );
  return (
    <Page title={name}>
      <LongSection
        head={head}
        items={sceneList}
        keyOf={scene => String(scene.sceneId)}
        renderRow={scene => <ListRow title={`${scene.name}(${scene.sceneId})`} value={scene.error} onPress={() => page.choose(scene)} />}
      />
      {sceneId !== undefined && (
        <Dialog
          title={sceneList.find(scene => scene.sceneId === sceneId)?.name}
          message={`${t('modal_txt9')}${sceneId}？`}
          isWarning
          onClose={() => page.setState({ sceneId: undefined })}
          onConfirm={() => void page.delete(sceneId)}
        />
      )}
    </Page>
  );
}

export default screen(LightingProductInfo, LightingProductInfoView);
