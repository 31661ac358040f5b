import { screen } from '../../../core/Screen';
import { ChoicePage } from '../../choice/ChoicePage';
import { QuickChoice } from './QuickChoice';

declare module '../../../core/routes' {
  interface RouteParams {
    DevicesSceneQuick: { type: 0 };
  }
}

export default screen(QuickChoice, ChoicePage);
