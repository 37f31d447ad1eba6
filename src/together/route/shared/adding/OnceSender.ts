import { isRefusal } from '#/data/errors';

/** By so much the clocks of phone and backend may differ. */
const clockToleranceMs = 5 * 60_000;

/**
 * Sends what has no id of its own. When an answer was lost, the next try first looks whether the same
 * has arrived after all.
 */
export class OnceSender<Request> {
  /** Since then a request may have arrived without an answer. A restored form sets when it was begun. */
  unansweredSince: number | undefined;

  constructor(
    private readonly post: (request: Request) => Promise<unknown>,
    /** Whether the backend has the very same from this person, not older than `earliest`. */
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
