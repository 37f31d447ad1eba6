/*
 * Renders the dialog as a routed page, passing the route's `args` on as props.
 */
import type { PageProps } from '#/navigation/routeDef';
import { ConfirmDialogView } from './ConfirmDialogView';
import type { ConfirmDialogArgs } from './confirmDialog';

export default function ConfirmDialogPage({ args }: PageProps<ConfirmDialogArgs>) {
  return <ConfirmDialogView {...args} />;
}
