/** Resolves with undefined if the answer takes longer than `longestMs`. */
export async function withTimeout<Answer>(longestMs: number, answer: Promise<Answer>): Promise<Answer | undefined> {
  let timer: ReturnType<typeof setTimeout>;
  const tooLate = new Promise<undefined>(resolve => {
    timer = setTimeout(() => resolve(undefined), longestMs);
  });
  try {
    return await Promise.race([answer, tooLate]);
  } finally {
    clearTimeout(timer!);
  }
}

/** The server's answer, or the phone's own copy if the answer is late or undefined. Without a copy, waits for the answer. */
export const answerOrCopy = async <Answer>(answer: Promise<Answer>, copy: () => Answer | undefined, longestMs = 2000): Promise<Answer> =>
  (await withTimeout(longestMs, answer)) ?? copy() ?? answer;
