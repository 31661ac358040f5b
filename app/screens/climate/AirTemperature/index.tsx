import { StyleSheet } from 'react-native';
import { Card } from '../../../components/Card';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Text } from '../../../components/Text';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { AppSizes } from '../../../core/size';
import { degrees } from '../modes';
import { LargeTemperature, TemperatureDial } from '../TemperatureDial';
import { AirTemperature } from './AirTemperature';

const { t } = MessageCatalog;

const HEATING = 1;

function AirTemperatureView({ screen: page, state: { unit } }: ViewProps<AirTemperature>) {
  const { name, mode, environmentTemperature } = unit;
  return (
    <Page title={name}>
      <Card style={styles.dial}>
        <TemperatureDial page={page} size={Math.min(AppSizes.screen.width - 4 * look.gap, 360)}>
          {text => (
            <>
              <Text style={styles.heading}>{t(mode === HEATING ? 'upgrading_to' : 'down_to')}</Text>
              <LargeTemperature text={text} />
            </>
          )}
        </TemperatureDial>
      </Card>
      {!page.isEditor && <ListRow isPanel title={t('current_room_temperature')} value={degrees(environmentTemperature)} />}
    </Page>
  );
}

const styles = StyleSheet.create({
  dial: { paddingVertical: look.inset },
  heading: { color: look.faint },
});

export default screen(AirTemperature, AirTemperatureView);
