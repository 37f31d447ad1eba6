/*
 * Uses the name as page title and at the start of the notice, with no button to press.
 */
import pictureUrl from '../assets/to_come.svg';
import { Page } from '../controls/Page';
import { StateView } from '../stateViews/StateView';

export function PageToCome({ name }: { name: string }) {
  return (
    <Page title={name}>
      <StateView
        picture={pictureUrl}
        title={`${name}还在路上`}
        message="狗狗先去探路了，过些日子再来看看吧～"
      />
    </Page>
  );
}
