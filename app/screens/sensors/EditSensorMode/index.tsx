import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { SensorModeConst } from '../../../commands/SensorModeConst';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { screen, Screen, type ViewProps } from '../../../core/Screen';
import { modes } from '../modes';

/** Chooses the mode of a sensor. Each mode has its own page, which replaces that of the previous mode. */
export class EditSensorMode extends Screen<object, ParamsOf<'EditSensorMode'>> {
  state = {};

  get offered(): number[] {
    const { constantIllumination, isNormalMode } = this.params;
    return [
      SensorModeConst.SENSOR_MODE_EXIT,
      ...(constantIllumination.length ? [SensorModeConst.SENSOR_MODE_CONSTANT_ILLUMINATION] : []),
      ...(isNormalMode ? [SensorModeConst.SENSOR_MODE_NORMAL] : []),
    ];
  }

  choose(chosen: number): void {
    // While it slides out it can still be touched.
    if (!this.isMounted) return;
    const { mode, ...params } = this.params;
    if (chosen === mode) return this.navigation.goBack();
    this.navigation.push(modes[chosen].route, { ...params, isNewMode: true });
    // Removes this page and that of the previous mode, which are below the new one.
    this.navigation.pop(2);
  }
}

function EditSensorModeView({ screen: page }: ViewProps<EditSensorMode>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('work_mode')} scrolls>
      <Section>
        {page.offered.map(mode => {
          const { name, tips, icon } = modes[mode];
          return (
            <ListRow
              key={mode} title={t(name)} explanation={t(tips)} icon={<Icon name={icon} size={27} />}
              checked={mode === page.params.mode} isSingle onPress={() => page.choose(mode)}
            />
          );
        })}
      </Section>
    </Page>
  );
}

export default screen(EditSensorMode, EditSensorModeView);
