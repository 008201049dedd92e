/**
 * A session lasts from one logout to the next. Every call to the host belongs to the session that it was made in: after
 * its end no answer comes any more, as if the app had been killed meanwhile. So a late answer can't touch what the next
 * user sees, and no model has to look out for that.
 */
interface Session {
  /** What the device has been asked and will answer soon. */
  open: Set<Promise<unknown>>;
  /** A logout has begun: the cloud's answers no longer count, those of the device still do. */
  isEnding: boolean;
}

let session: Session = { open: new Set(), isEnding: false };

/** Begins the next session. Nobody who waits for something in the last one hears of it again. */
export function startSession(): void {
  session = { open: new Set(), isEnding: false };
}

/** Lets what the user has begun to store come to its end. What waits for the cloud is given up. */
export async function endSession(): Promise<void> {
  const { open } = session;
  session.isEnding = true;
  do {
    await Promise.allSettled(open);
    // Who has got an answer may go on with the next write.
    await new Promise(resolve => setTimeout(resolve));
  } while (open.size);
}

/** Passes an answer on as long as the session lasts. For all that takes time and doesn't go through the host. */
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

/** For an answer of the cloud, which may be late or never come. */
export const fromCloud = <Answer>(answer: Promise<Answer>) =>
  duringSession(answer, own => own === session && !own.isEnding);

/** For an answer of the device, which a logout waits for. */
export function fromDevice<Answer>(answer: Promise<Answer>): Promise<Answer> {
  const { open } = session;
  const done = () => open.delete(answer);
  open.add(answer);
  answer.then(done, done);
  return duringSession(answer);
}

/** Answers what `make` has made for the present session: a queue in which an old call hangs must not hold up new ones. */
export function perSession<Value>(make: () => Value): () => Value {
  let made: { of: Session; value: Value } | undefined;
  return () => {
    if (made?.of !== session) made = { of: session, value: make() };
    return made.value;
  };
}
