/** Loads may overlap, and only the answer of the newest one counts. Each view model tracks its own loads. */
export class LoadOrder {
  private begun = 0;

  /** Outdates all earlier loads. The returned function tells whether this load is still the newest one. */
  begin(): () => boolean {
    const load = ++this.begun;
    return () => load === this.begun;
  }

  /** Outdates all loads that are still running. */
  dispose(): void {
    this.begun++;
  }
}
