import { FlatList, StyleSheet } from 'react-native';
import { Button } from '../../../components/Button';
import { Card } from '../../../components/Card';
import { ListRow, RowLine } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { SearchField } from '../../../components/SearchField';
import type { Choice } from '../../../components/SettingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { choicesOf } from '../EditSeptumSensor/parameters';

interface SeptumSensorSettingParams {
  /** The parameter's name, which says what there is to choose from. */
  title: string;
  /** In metres, seconds or percent. */
  value: number;
  pid: number;
  cid: number;
  /** Called at each choice, so that it is kept however the page closes. */
  callback: (value: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SeptumSensorSetting: SeptumSensorSettingParams;
  }
}

export class SeptumSensorSetting extends Screen<{ value: number; text: string; choices: Choice<number>[] }, SeptumSensorSettingParams> {
  private readonly all = choicesOf(this.params.title, this.params.pid, this.params.cid);
  state = { value: this.params.value, text: '', choices: this.all };

  search = () => this.setState({ choices: this.all.filter(({ name }) => name.includes(this.state.text)) });

  choose(value: number): void {
    this.setState({ value });
    this.params.callback(value);
  }
}

const ROW = look.row + StyleSheet.hairlineWidth;

function SeptumSensorSettingView({ screen: page, state: { value, text, choices } }: ViewProps<SeptumSensorSetting>) {
  const close = () => page.navigation.goBack();
  return (
    <Page title={page.params.title} foot={<Button title={MessageCatalog.t('add_home_txt1')} onPress={close} />}>
      {AppGlobals.IS_THEME_IMAGE_LOCAL && <SearchField value={text} onChangeText={typed => page.setState({ text: typed })} onSearch={page.search} />}
      <Card style={styles.list}>
        <FlatList
          data={choices}
          keyboardShouldPersistTaps="handled"
          extraData={value}
          keyExtractor={({ name }) => name}
          initialScrollIndex={Math.max(0, choices.findIndex(choice => choice.value === value))}
          getItemLayout={(_, index) => ({ length: ROW, offset: ROW * index, index })}
          ItemSeparatorComponent={RowLine}
          renderItem={({ item }) => <ListRow title={item.name} checked={item.value === value} isSingle onPress={() => page.choose(item.value)} />}
        />
      </Card>
    </Page>
  );
}

export default screen(SeptumSensorSetting, SeptumSensorSettingView);

const styles = StyleSheet.create({
  list: { flexShrink: 1, marginBottom: look.gap },
});
