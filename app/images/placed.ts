/** What the numbers after a command mean: places, lengths, angles and flags. */
const meanings: Record<string, string> = { M: 'xy', L: 'xy', T: 'xy', H: 'x', V: 'y', S: 'xyxy', Q: 'xyxy', C: 'xyxyxy', A: 'llaffxy', Z: '' };
const NUMBER = /[\s,]*(-?(?:\d+\.?\d*|\.\d+))/y;
/** It may stand without a gap before the next number. */
const FLAG = /[\s,]*([01])/y;

const rounded = (value: number) => String(Math.round(value * 1000) / 1000);

/** A path that is drawn larger by `scale` and then moved. A browser takes far longer for one that is told so each time it is drawn. */
export function placed(path: string, scale: number, right = 0, down = 0): string {
  const made: string[] = [];
  let at = 0;
  const read = (kind: RegExp): string | undefined => {
    kind.lastIndex = at;
    const found = kind.exec(path);
    if (found) at = kind.lastIndex;
    return found?.[1];
  };
  for (let command = read(/[\s,]*([A-Za-z])/y); command; command = read(/[\s,]*([A-Za-z])/y)) {
    // A path always begins at a place of the whole picture.
    const isFixed = command < 'a' || !made.length;
    made.push(command);
    const meaning = meanings[command.toUpperCase()];
    for (let index = 0; meaning; index++) {
      const kind = meaning[index % meaning.length];
      const value = read(kind === 'f' ? FLAG : NUMBER);
      if (value === undefined) break;
      const isMoved = isFixed && (index < 2 || command < 'a');
      const moved = !isMoved ? 0 : kind === 'x' ? right : kind === 'y' ? down : 0;
      made.push(kind === 'f' || kind === 'a' ? value : rounded(Number(value) * scale + moved), ' ');
    }
  }
  return made.join('');
}
