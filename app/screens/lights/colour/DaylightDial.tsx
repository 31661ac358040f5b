import { memo, useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { cct2color } from '../../../components/CIE1931/CIE1931Util';
import { Dial, radiusOf } from '../../../components/Dial';
import { pointOn } from '../../../components/dialScale';
import { Text } from '../../../components/Text';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { knowPosition } from '../../../home/data/findPosition';
import { type Daylight, initSunRiseSet, levelOfWhite, placeInDay, placeOfTime, timeOfPlace } from '../../../mesh/day/daylight';
import { homeTime } from '../../../mesh/day/rhythmNow';
import type { Lamp } from './Lamp';

const { t } = MessageCatalog;
const none: Daylight = { first: 0, kelvin: [] };

/** Today's daylight at the home; undefined while nobody knows where that is. */
async function daylightHere(): Promise<Daylight | undefined> {
  return (await knowPosition()) ? initSunRiseSet(AppGlobals.LONGITUDE, AppGlobals.LATITUDE) : undefined;
}

const SIZE = 280;
const WIDTH = 14;

/** The ring on which the handle moves, in the whites of the day. Memoised. */
const DayRing = memo(function DayRing({ kelvin }: { kelvin: readonly number[] }) {
  const [middle, radius] = [SIZE / 2, radiusOf(SIZE)];
  const at = (index: number) => {
    const { x, y } = pointOn((360 * index) / kelvin.length);
    return `${middle + radius * x} ${middle + radius * y}`;
  };
  return (
    <Svg width={SIZE} height={SIZE} style={StyleSheet.absoluteFill} aria-hidden>
      {kelvin.map((white, index) => (
        // Each reaches a little under the next, so that no line shows between them.
        <Path key={index} d={`M ${at(index)} A ${radius} ${radius} 0 0 1 ${at(index + 1.3)}`} stroke={cct2color(white)} strokeWidth={WIDTH} fill="none" />
      ))}
    </Svg>
  );
});

/** Sets the lamp to the white that daylight has at the chosen time of this day. */
export function DaylightDial({ lamp }: { lamp: Lamp }) {
  const { temperature } = useObservable(lamp.light);
  const [day, setDay] = useState(none);
  /** The position as the user set it; before that, the present time. */
  const [place, setPlace] = useState(0);
  useEffect(() => {
    let isShown = true;
    void daylightHere().then(found => {
      if (!isShown || !found) return;
      setDay(found);
      setPlace(placeOfTime(found, homeTime()));
    });
    return () => {
      isShown = false;
    };
  }, []);

  const kelvin = lamp.white.shown(temperature);
  const shown = placeInDay(day, kelvin, place);
  const isKnown = day.kelvin.length > 0;
  const time = isKnown ? timeOfPlace(day, shown) : '';
  const set = (to: number, type: 0 | 1) => {
    setPlace(to);
    lamp.followDay(levelOfWhite(day.kelvin[to]), type);
  };
  return (
    <Dial
      size={SIZE} face={isKnown && <DayRing kelvin={day.kelvin} />} isArcDrawn={isKnown}
      handles={[{ name: t('time'), value: shown, text: time }]} min={0} max={Math.max(day.kelvin.length - 1, 1)} disabled={!isKnown}
      centre={<><Text>{`${t('time')}:${time}`}</Text><Text>{`${t('temperature')}:${isKnown ? kelvin : ''}K`}</Text></>}
      onMove={to => set(to, 0)} onRelease={to => set(to, 1)}
    />
  );
}
