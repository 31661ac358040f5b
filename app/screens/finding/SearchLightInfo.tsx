import { StyleSheet } from 'react-native';
import { Button } from '../../components/Button';
import { Card } from '../../components/Card';
import { look } from '../../components/look';
import { Page } from '../../components/Page';
import { SectionTitle } from '../../components/Section';
import { Text } from '../../components/Text';
import { MessageCatalog } from '../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../core/Screen';

interface SearchLightInfoParams {
  /** Called when the page has closed. */
  callback?: () => void;
}

declare module '../../core/routes' {
  interface RouteParams {
    SearchLightInfo: SearchLightInfoParams;
  }
}

/** Tells an installer how to find out which lamps hang near the phone. */
class SearchLightInfo extends Screen<object, SearchLightInfoParams> {
  state = {};

  protected override unmounted(): void {
    this.params.callback?.();
  }
}

function SearchLightInfoView({ screen: { navigation } }: ViewProps<SearchLightInfo>) {
  const { t } = MessageCatalog;
  return (
    <Page
      scrolls
      title={t('find_light_mode')}
      foot={<Button title={t('next_step')} onPress={() => navigation.navigate('SearchLights')} />}
    >
      <SectionTitle>{t('function_description')}</SectionTitle>
      <Card>
        {t('function_description_tips1').split('\n').map(line => <Text key={line} style={styles.line}>{line}</Text>)}
      </Card>
    </Page>
  );
}

export default screen(SearchLightInfo, SearchLightInfoView);

const styles = StyleSheet.create({ line: { paddingHorizontal: look.inset, paddingVertical: 10, lineHeight: 21 } });
