/**
 * A session lasts from one logout to the next. Every call to the host belongs to the session in which it was made.
 * After the session's end it is never answered, as if the app had been closed. So a late answer can't change what the
 * next user sees, and no model has to check for that.
 */
interface Session {
  /** Calls that the device will answer soon. */
  open: Set<Promise<unknown>>;
  /** A logout has begun. Answers of the cloud are dropped from now on, those of the device still arrive. */
  isEnding: boolean;
}

let session: Session = { open: new Set(), isEnding: false };

/** Begins the next session. Whatever still waits for an answer in the last one never continues. */
export function startSession(): void {
  session = { open: new Set(), isEnding: false };
}

/** Waits until everything that the user has begun to store is stored. Calls to the cloud are dropped. */
export async function endSession(): Promise<void> {
  const { open } = session;
  session.isEnding = true;
  do {
    await Promise.allSettled(open);
    // The caller may now begin its next write.
    await new Promise(resolve => setTimeout(resolve));
  } while (open.size);
}

/** Whether the device still has to answer something. The cloud doesn't count. */
export const isWaiting = () => session.open.size > 0;

/** Passes on an answer if the session still lasts by then. Use this for waits that don't go through the host. */
export function duringSession<Answer>(
  answer: Promise<Answer>,
  isHeard = (own: Session) => own === session,
): Promise<Answer> {
  const own = session;
  return new Promise((resolve, reject) => {
    answer.then(
      value => isHeard(own) && resolve(value),
      failure => isHeard(own) && reject(failure),
    );
  });
}

/** For answers of the cloud, which may be late or never arrive. */
export const fromCloud = <Answer>(answer: Promise<Answer>) =>
  duringSession(answer, own => own === session && !own.isEnding);

/** For answers of the device. A logout waits for them. */
export function fromDevice<Answer>(answer: Promise<Answer>): Promise<Answer> {
  const { open } = session;
  const done = () => open.delete(answer);
  open.add(answer);
  answer.then(done, done);
  return duringSession(answer);
}

/** Creates a value anew for each session. So a call that is never answered can't block the next user's queue. */
export function perSession<Value>(make: () => Value): () => Value {
  let made: { of: Session; value: Value } | undefined;
  return () => {
    if (made?.of !== session) made = { of: session, value: make() };
    return made.value;
  };
}
