/** Loads may overlap, and only the newest one's answer counts. A view model tracks the order of its loads. */
export class LoadOrder {
  private begun = 0;

  /** Makes all earlier loads late, and tells from then on whether this one still is the newest. */
  begin(): () => boolean {
    const load = ++this.begun;
    return () => load === this.begun;
  }

  /** Whatever is still on its way is late. */
  dispose(): void {
    this.begun++;
  }
}
