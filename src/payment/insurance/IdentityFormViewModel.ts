import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { emptyIdentity, type IdentityInput, type IdentityKind } from './identityInput';

export class IdentityFormViewModel extends BaseViewModel {
  input = emptyIdentity;

  change(changes: Partial<IdentityInput>): void {
    this.input = { ...this.input, ...changes };
    this.notify();
  }

  /** Keeps only the name: all other fields belong to the old document. */
  chooseKind(kind: IdentityKind): void {
    if (kind === this.input.kind) return;
    this.input = { ...emptyIdentity, kind, name: this.input.name };
    this.notify();
  }
}
