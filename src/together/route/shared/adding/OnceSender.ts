import { isRefusal } from '#/data/errors';

/** The clocks of the phone and the backend may differ by this much. */
const clockToleranceMs = 5 * 60_000;

/**
 * Prevents duplicates of requests that have no id. After a lost answer, the next `send` first checks whether the
 * request has arrived.
 */
export class OnceSender<Request> {
  /** The time of the first try whose answer was lost. A restored form sets it to the time when the input was begun. */
  unansweredSince: number | undefined;

  constructor(
    private readonly post: (request: Request) => Promise<unknown>,
    /** Returns true if the backend has an equal request from this user that isn't older than `earliest`. */
    private readonly hasArrived: (request: Request, earliest: number) => Promise<boolean>,
  ) {}

  async send(request: Request): Promise<void> {
    const since = this.unansweredSince;
    const isThere =
      since !== undefined && (await this.hasArrived(request, since - clockToleranceMs));
    if (!isThere) await this.sendAnew(request);
    this.unansweredSince = undefined;
  }

  private async sendAnew(request: Request): Promise<void> {
    this.unansweredSince ??= Date.now();
    try {
      await this.post(request);
    } catch (error) {
      if (isRefusal(error)) this.unansweredSince = undefined;
      throw error;
    }
  }
}
