import { Button } from '../../../components/Button';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { SegmentRow } from '../../../components/SegmentRow';
import { Inert } from '../../../core/Inert';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { BleUtil } from '../../../mesh/BleUtil';
import { JobDialogs, JobRows } from '../../buttons/SwitchButtonSetting/JobRows';
import { LearnDialog } from '../LearnDialog';
import { Module485EventSetting } from './Module485EventSetting';

const { t } = MessageCatalog;

function Module485EventSettingView({ screen: page, state: { name, heard, isSaving } }: ViewProps<Module485EventSetting>) {
  const modes = [{ value: true, name: t('auto_mode') }, { value: false, name: t('manual_mode') }];
  return (
    <Page
      title={t('button_setting1')} scrolls
      foot={<Button title={t('save')} isBusy={isSaving} onPress={() => void page.confirm()} />}
    >
      <Inert when={isSaving}>
        <Section>
          <FieldRow name={t('event_name')} value={name} placeholder={t('edit_name')} onChangeText={typed => page.rename(typed)} />
          <ListRow title={t('feature_codes')} explanation={BleUtil.decimalArrayToHexArrayStr(heard)} onPress={() => page.learning.start()} />
        </Section>
        <JobRows page={page} />
        {page.isPlainScene && <Section><SegmentRow choices={modes} chosen={page.job.sceneAuto} onChoose={isAuto => page.chooseMode(isAuto)} /></Section>}
        <Section>
          <ListRow isWarning title={t('delete')} onPress={() => void page.delete()} />
        </Section>
      </Inert>
      <JobDialogs page={page} />
      <LearnDialog learning={page.learning} title={name} onConfirm={() => void page.learn()} />
    </Page>
  );
}

export default screen(Module485EventSetting, Module485EventSettingView);
