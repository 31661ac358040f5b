import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { presetScenes } from '../../../home/scenes/presetScenes';
import { SelectPresetScene } from './SelectPresetScene';

function SelectPresetSceneView({ screen: page, state: { ticked, isBusy } }: ViewProps<SelectPresetScene>) {
  const { t } = MessageCatalog;
  return (
    <Page
      scrolls
      title={t('welmora_tips1')}
      foot={<Button title={t('add_home_txt1')} isBusy={isBusy} onPress={() => void page.confirm()} />}
    >
      <Section>
        {presetScenes.map(preset => (
          <ListRow key={preset.name} title={t(preset.name)} checked={ticked.has(preset)} disabled={isBusy} onPress={() => page.tick(preset)} />
        ))}
      </Section>
    </Page>
  );
}

export default screen(SelectPresetScene, SelectPresetSceneView);
