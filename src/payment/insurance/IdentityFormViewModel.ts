import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { emptyIdentity, type IdentityInput, type IdentityKind } from './identityInput';

export class IdentityFormViewModel extends BaseViewModel {
  input = emptyIdentity;

  change(changes: Partial<IdentityInput>): void {
    this.input = { ...this.input, ...changes };
    this.notify();
  }

  /** Another document belongs to the same person, and has nothing else in common. */
  chooseKind(kind: IdentityKind): void {
    if (kind === this.input.kind) return;
    this.input = { ...emptyIdentity, kind, name: this.input.name };
    this.notify();
  }
}
