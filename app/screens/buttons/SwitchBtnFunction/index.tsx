import { Icon, type IconName } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { screen, type ViewProps } from '../../../core/Screen';
import { functionName } from '../functions';
import { OneChoice } from '../OneChoice';

const {
  BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_CUSTOM, BTN_FUNC_LEVEL_TOGGLE, BTN_FUNC_SCENE, BTN_FUNC_CURTAIN_STOP,
  BTN_FUNC_TEMPERATURE_TOGGLE, BTN_FUNC_KEY_ACTION, BTN_FUNC_HUE_TOGGLE, BTN_FUNC_LEVEL, BTN_FUNC_TEMPERATURE, BTN_FUNC_NO_USE,
  BTN_FUNC_CURTAIN_ANGLE, BTN_FUNC_RHYTHM_DEMO, BTN_FUNC_RHYTHM_MODE, BTN_FUNC_SCENE_TOGGLE,
} = AppGlobals;

const rows: Record<number, { icon: IconName; note: MessageKey }> = {
  [BTN_FUNC_ON]: { icon: 'SJGN_ICON_DK', note: 'button_function3' },
  [BTN_FUNC_OFF]: { icon: 'SJGN_ICON_GB', note: 'button_function4' },
  [BTN_FUNC_ONOFF_TOGGLE]: { icon: 'SJGN_ICON_QH', note: 'button_function5' },
  [BTN_FUNC_CUSTOM]: { icon: 'SCENE_ICON', note: 'button_function11' },
  [BTN_FUNC_LEVEL_TOGGLE]: { icon: 'SJGN_ICON_QH', note: 'button_function6' },
  [BTN_FUNC_SCENE]: { icon: 'SCENE_ICON', note: 'button_function10' },
  [BTN_FUNC_CURTAIN_STOP]: { icon: 'ICON_CLTZ', note: 'button_function9' },
  [BTN_FUNC_TEMPERATURE_TOGGLE]: { icon: 'CONTROL_RGB_ICON', note: 'button_function8' },
  [BTN_FUNC_KEY_ACTION]: { icon: 'SCENE_ICON', note: 'button_function12' },
  [BTN_FUNC_HUE_TOGGLE]: { icon: 'CONTROL_RGB_ICON', note: 'button_function7' },
  [BTN_FUNC_LEVEL]: { icon: 'CONTROL_RGB_ICON', note: 'button_function13' },
  [BTN_FUNC_TEMPERATURE]: { icon: 'CONTROL_RGB_ICON', note: 'button_function14' },
  [BTN_FUNC_NO_USE]: { icon: 'ICON_WZSY', note: 'button_function2' },
  [BTN_FUNC_CURTAIN_ANGLE]: { icon: 'ICON_CLTZ', note: 'angle_control_tips' },
  [BTN_FUNC_RHYTHM_DEMO]: { icon: 'ICON_CLTZ', note: 'advance_scene_model_tips18' },
  [BTN_FUNC_RHYTHM_MODE]: { icon: 'SCENE_ICON', note: 'rhythm_model_btn_name_tips1' },
  [BTN_FUNC_SCENE_TOGGLE]: { icon: 'ICON_CLTZ', note: 'static_scenario_switching_tips1' },
};

/** The functions that each opener offers, grouped by kind. */
const offered: Record<ParamsOf<'SwitchBtnFunction'>['tag'], readonly (readonly number[])[]> = {
  SwitchButtonSetting: [
    [BTN_FUNC_NO_USE],
    [BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_ONOFF_TOGGLE],
    [BTN_FUNC_SCENE],
    [BTN_FUNC_RHYTHM_MODE],
    [BTN_FUNC_LEVEL_TOGGLE, BTN_FUNC_LEVEL, BTN_FUNC_TEMPERATURE],
    [BTN_FUNC_HUE_TOGGLE, BTN_FUNC_TEMPERATURE_TOGGLE],
    [BTN_FUNC_CURTAIN_STOP, BTN_FUNC_CURTAIN_ANGLE],
    [BTN_FUNC_CUSTOM, BTN_FUNC_KEY_ACTION],
    [BTN_FUNC_RHYTHM_DEMO],
    [BTN_FUNC_SCENE_TOGGLE],
  ],
  Module485EventSetting: [[BTN_FUNC_NO_USE, BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_SCENE, BTN_FUNC_CUSTOM]],
  EditSensorNormal: [[BTN_FUNC_NO_USE, BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_SCENE, BTN_FUNC_CUSTOM]],
};

/** What a key does. */
class SwitchBtnFunction extends OneChoice<number, ParamsOf<'SwitchBtnFunction'>> {
  state = { chosen: this.params.btnFunc };
}

const View = ({ screen: page, state: { chosen } }: ViewProps<SwitchBtnFunction>) => (
  <Page title={MessageCatalog.t('button_function')} scrolls>
    {offered[page.params.tag].map(functions => (
      <Section key={functions[0]}>
        {functions.map(func => (
          <ListRow
            key={func}
            title={functionName(func)}
            explanation={MessageCatalog.t(rows[func].note)}
            icon={<Icon name={rows[func].icon} />}
            checked={func === chosen}
            isSingle
            onPress={() => page.choose(func)}
          />
        ))}
      </Section>
    ))}
  </Page>
);

export default screen(SwitchBtnFunction, View);
