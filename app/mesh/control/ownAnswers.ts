/**
 * All phones of a home hear what its devices answer. The person who has asked for something reads how it went, and
 * nobody else.
 */

type Answer = 'button' | 'closing' | 'reset';

/** A busy mesh takes its time. */
const ANSWER_MS = 60_000;

/** When each was asked for. Several buttons are written in one go. */
const asked = new Map<string, number[]>();

/** To be called with what this phone sends. */
export function expectAnswer(answer: Answer, btAddr: string): void {
  const key = `${answer} ${btAddr}`;
  asked.set(key, [...(asked.get(key) ?? []), Date.now()]);
}

/** Whether it belongs to something that this phone has sent. Each counts once. */
export function takeAnswer(answer: Answer, btAddr: string): boolean {
  const key = `${answer} ${btAddr}`;
  const [own, ...others] = (asked.get(key) ?? []).filter(sentAt => Date.now() - sentAt < ANSWER_MS);
  if (others.length) asked.set(key, others);
  else asked.delete(key);
  return own !== undefined;
}
