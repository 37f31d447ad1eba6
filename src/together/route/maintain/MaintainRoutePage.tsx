/*
 * Shows the maintenance form for a route: photos and a star rating above, labels below, and a
 * button that submits everything together. The input lives in the model, and the page only passes
 * taps on to it and renders what it derives. Only the label section waits for the route to load,
 * so photos and stars can be entered right away. After a successful submit the page shows a toast
 * and closes with true as its result; after a failed one it stays open with the input intact.
 */
import { Plus, X } from 'lucide-react';
import { useClosePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { AppImage } from '#/widgets/image/AppImage';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { buildSuccessToastOptions } from '#/widgets/toast/successToast';
import { showToastWithOptions } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { RouteArgs } from '../routes';
import { DifficultyStars } from '../shared/adding/DifficultyStars';
import { PhotoStrip } from '../shared/adding/PhotoStrip';
import { MaintainRouteModel } from './MaintainRouteModel';
import styles from './maintain.module.css';

/**
 * Passed to the input sheet as the maximum length of a label that users write themselves.
 */
const maxLabelLength = 4;

/** Lets users correct a route's name and difficulty, and add labels and photos. */
export default function MaintainRoutePage({ args }: PageProps<RouteArgs>) {
  const model = usePageViewModel(() => new MaintainRouteModel(args.routeId));
  const { labels, canSubmit } = model;
  // hasInput is false for an untouched form and again once everything was sent. The model
  // therefore no longer counts as unsaved when the page closes itself after a submit.
  useUnsavedGuard(model.hasInput, model.isSubmitting, model.forget);
  const close = useClosePage<boolean>();
  const [submit, isSending] = useBusyAction(async () => {
    // Read before sending, so that the toast matches what is being sent. Suggestions still have to
    // be reviewed, so their text says so; photos alone don't get that remark.
    const title = model.hasSuggestion ? '提交成功，待审核' : '提交成功';
    // Stops at false, which leaves the page open for another try.
    if (!(await model.submit())) return;
    showToastWithOptions(buildSuccessToastOptions(title, '感谢你维护路线帮助大家~'));
    await close(true);
  });

  // A sheet closed without text adds nothing. Otherwise the trimmed text becomes a wish in the
  // model and appears among the selected chips.
  async function writeLabel() {
    const text = await showTextInputSheet('新增标签', { maxLength: maxLabelLength });
    if (text) model.addOwnLabel(text.trim());
  }

  // Labels come from three sources. Offered labels and users' own labels with an id are toggled by
  // that id and look selected if labels.ids contains it. Own texts without an id are listed only
  // while they are wanted, so they are always selected, and a tap removes them from the list. The
  // first chip of the last category has no selected state and opens the input sheet. Groups
  // without a name show just their chips.
  return (
    <Page
      title="路线维护"
      className={styles.page}
      footer={
        <PillButton size="medium" disabled={!canSubmit} onClick={submit}>
          提交
        </PillButton>
      }
    >
      {/* Disabled while sending: later changes would be lost. */}
      <div inert={isSending}>
        <section className={styles.section}>
          <PhotoStrip photos={model.photos} invitation={['添加路线', '照片,帮助大家']} />
          <p className={styles.request}>路线难度打分</p>
          <DifficultyStars value={model.stars} onChange={model.setStars} />
        </section>
        <section className={styles.section}>
          <p className={styles.request}>维护路线标签，完善路线信息↓</p>
          <ViewModelHost model={model} loading={<LabelsSkeleton />}>
            {({ offered, ownLabels }) => (
              <>
                {offered.map(({ name, iconUrl, groups }) => (
                  <div key={name} className={styles.category}>
                    <LabelsTitle name={name} iconUrl={iconUrl} />
                    {groups.map((group) => (
                      <div key={group.name} className={styles.group}>
                        {group.name && (
                          <p className={styles.groupName}>
                            {group.iconUrl && (
                              <AppImage src={group.iconUrl} width={20} height={20} />
                            )}
                            {group.name}
                          </p>
                        )}
                        <div className={styles.chips}>
                          {group.labels.map(({ id, text }) => (
                            <LabelChip
                              key={id}
                              text={text}
                              isSelected={labels.ids.includes(id)}
                              onTap={() => model.toggleLabel(id)}
                            />
                          ))}
                        </div>
                      </div>
                    ))}
                  </div>
                ))}
                <div className={styles.category}>
                  <LabelsTitle name="以上没有合适的标签，自定义一个吧～" />
                  <div className={styles.chips}>
                    <LabelChip text="自定义标签" onTap={writeLabel} />
                    {ownLabels.map(({ id, text }) => (
                      <LabelChip
                        key={id}
                        text={text}
                        isSelected={labels.ids.includes(id)}
                        onTap={() => model.toggleLabel(id)}
                      />
                    ))}
                    {labels.ownTexts.map((text) => (
                      <LabelChip
                        key={text}
                        text={text}
                        isSelected
                        onTap={() => model.removeOwnLabel(text)}
                      />
                    ))}
                  </div>
                </div>
              </>
            )}
          </ViewModelHost>
        </section>
      </div>
    </Page>
  );
}

/**
 * The icon is optional: the heading above users' own labels has none.
 */
function LabelsTitle({ name, iconUrl }: { name: string; iconUrl?: string }) {
  return (
    <h2 className={styles.title}>
      {iconUrl && <AppImage src={iconUrl} width={20} height={20} />}
      {name}
    </h2>
  );
}

interface LabelChipProps {
  text: string;
  /** Undefined for the button that adds another label. */
  isSelected?: boolean;
  onTap: () => void;
}

/**
 * A selected chip shows a cross because a tap removes it, the others a plus. If isSelected is
 * undefined, React leaves out aria-pressed, so screen readers announce a plain button and not a
 * toggle.
 */
function LabelChip({ text, isSelected, onTap }: LabelChipProps) {
  const Sign = isSelected ? X : Plus;
  return (
    <button type="button" className={styles.chip} aria-pressed={isSelected} onClick={onTap}>
      {text}
      <Sign size={14} aria-hidden />
    </button>
  );
}

/**
 * Uses the same category and title styles as the loaded labels, so the placeholders take on a
 * similar layout.
 */
function LabelsSkeleton() {
  return (
    <Skeleton count={3} className={styles.category}>
      <h2 className={styles.title}>
        <SkeletonText width={120} />
      </h2>
      <SkeletonText width="80%" />
    </Skeleton>
  );
}
