import { HttpError } from '../http/http-error';

/** An ordinary search of a full catalogue needs a few hundredths of this. */
const LIMIT_MS = 1000;

function processorTime(): number {
  const { user, system } = process.threadCpuUsage();
  return (user + system) / 1000;
}

/**
 * Ends a search that would hold up the one thread that answers everybody. It goes by the
 * processor's time, so that a busy machine refuses no more searches than an idle one.
 */
export class TimeLimit {
  private readonly end = processorTime() + LIMIT_MS;
  /** The clock is far cheaper to ask, and the processor's time never runs ahead of it. */
  private notBefore = performance.now() + LIMIT_MS;

  constructor(private readonly refusal = 'The search is too complex.') {}

  check(): void {
    if (performance.now() < this.notBefore) return;
    const left = this.end - processorTime();
    if (left <= 0) throw new HttpError(400, this.refusal);
    this.notBefore = performance.now() + left;
  }
}
