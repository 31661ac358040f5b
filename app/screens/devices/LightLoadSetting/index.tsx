import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { LightLoadSetting } from './LightLoadSetting';

function View({ screen: page, state: { loads, isSaving } }: ViewProps<LightLoadSetting>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('load_configuration')}
      scrolls
      foot={!!loads?.length && <Button title={t('save_config')} isBusy={isSaving} onPress={() => void page.save()} />}
    >
      {!loads ? <WaitingRows /> : !loads.length ? <EmptyState /> : (
        <Section>
          {loads.map(load => (
            <ListRow key={load.unit} title={load.name} icon={<Icon name="LAMP_ICON_ON_NOR" size={24} />} isOn={!page.isHidden(load)} onPress={() => page.turn(load)} />
          ))}
        </Section>
      )}
    </Page>
  );
}

export default screen(LightLoadSetting, View);
