/*
 * Wraps a form section in two steps of loading. `ManagedClubHost` first provides the club, then
 * `LoadedForm` creates a view model for its id and waits for the info. Both steps get the same
 * skeleton, so the user sees a single wait. After that the children are called with the info and
 * with the model through which they save.
 */
import type { ReactNode } from 'react';
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { ClubInfoEditViewModel } from './ClubInfoEditViewModel';
import { ManagedClubHost } from './ManagedClubHost';
import styles from './managing.module.css';

interface ClubInfoFormProps {
  title: string;
  /** The number of rows in the skeleton. */
  rows: number;
  className?: string;
  /**
   * Called as a plain function during rendering, so it must not use hooks itself. A component that
   * it returns may.
   */
  children: (info: GetClubInfoResponse, model: ClubInfoEditViewModel) => ReactNode;
}

/** A form section for the current club. */
export function ClubInfoForm({ title, rows, className, children }: ClubInfoFormProps) {
  // Has the same section, title and class name as the loaded form, so that only the rows change
  // when the data arrives.
  const loading = (
    <div className={styles.sections}>
      <FormSection title={title} className={className}>
        <Skeleton count={rows}>
          <FormRow title={<SkeletonText width={64} />} value={<SkeletonText width={96} />} />
        </Skeleton>
      </FormSection>
    </div>
  );
  return (
    <ManagedClubHost loading={loading}>
      {({ clubId }) => (
        <LoadedForm clubId={clubId} loading={loading}>
          {(info, model) => (
            <div className={styles.sections}>
              <FormSection title={title} className={className}>
                {children(info, model)}
              </FormSection>
            </div>
          )}
        </LoadedForm>
      )}
    </ManagedClubHost>
  );
}

interface LoadedFormProps extends Pick<ClubInfoFormProps, 'children'> {
  clubId: string;
  loading: ReactNode;
}

/**
 * Separate from `ClubInfoForm` because the hook needs the club's id, which is known only inside
 * the callback of `ManagedClubHost`.
 */
function LoadedForm({ clubId, loading, children }: LoadedFormProps) {
  const model = usePageViewModel(() => new ClubInfoEditViewModel(clubId));
  return (
    <ViewModelHost model={model} loading={loading}>
      {(info) => children(info, model)}
    </ViewModelHost>
  );
}
