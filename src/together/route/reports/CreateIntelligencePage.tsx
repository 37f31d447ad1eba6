/*
 * Lets the user write a report with photos, text, a place and a difficulty rating. The input lives
 * in the form model: the page reads it while rendering and hands edits back through the model's
 * setters. Sending runs as a busy action, which closes the sheet after a success.
 */
import { ChevronRight, MapPin } from 'lucide-react';
import { useId } from 'react';
import { useClosePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { openPoiPicker } from '#/together/location/routes';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { TextArea } from '#/widgets/input/TextArea';
import { Sheet } from '#/widgets/sheet/Sheet';
import { SheetCloseButton, SheetHeader } from '#/widgets/sheet/SheetHeader';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import type { RouteArgs } from '../routes';
import { DifficultyStars } from '../shared/adding/DifficultyStars';
import { PhotoStrip } from '../shared/adding/PhotoStrip';
import { ReportFormModel } from './ReportFormModel';
import styles from './reports.module.css';

/** A form for a report about a route. Its result is true if the report was sent. */
export default function CreateIntelligencePage({ args }: PageProps<RouteArgs>) {
  const model = usePageViewModel(() => new ReportFormModel(args.routeId));
  const { photos, content, place, stars, canSubmit } = model;
  const titleId = useId();
  // The guard is told about both the input and the running submission. The header's close button
  // lies outside the inert part of the form, so it can still be used while sending. `forget` is
  // passed without the model, so it must work without a receiver, as must setContent and setStars.
  useUnsavedGuard(model.hasInput, model.isSubmitting, model.forget);
  const close = useClosePage<boolean>();
  // If submit doesn't succeed, the sheet stays open with the input. Closing is awaited as well, so
  // it belongs to the busy action.
  const [submit, isSending] = useBusyAction(async () => {
    if (await model.submit()) await close(true);
  });
  // A chosen place comes before the user's own position, and the invitation to add a place is used
  // when neither is known. Only null and undefined fall through, so a place with an empty name
  // would show no text.
  const placeName = place?.name ?? (model.ownPosition ? '当前位置' : '添加地点');

  async function choosePlace() {
    // Without a position of the user, the picker is given the start of the route.
    const chosen = await openPoiPicker('report', model.ownPosition ?? model.routeStart);
    // Leaving the picker without a choice keeps the earlier place.
    if (chosen) model.setPlace(chosen);
  }

  return (
    <Sheet titleId={titleId} staysOpen>
      <SheetHeader title="提供情报" titleId={titleId} trailing={<SheetCloseButton />} />
      {/* Disabled while sending: later changes would be lost. */}
      <div className={styles.form} inert={isSending}>
        <PhotoStrip photos={photos} invitation={['添加照片', '有图有真相~']} />
        <TextArea
          className={styles.content}
          value={content}
          onChange={model.setContent}
          rows={4}
          placeholder="提供路线情报，帮助大家..."
          aria-label="情报"
        />
        <button
          type="button"
          className={styles.place}
          aria-label={`地点 ${placeName}`}
          onClick={choosePlace}
        >
          <MapPin size={16} aria-hidden />
          <span>{placeName}</span>
          <ChevronRight size={14} aria-hidden />
        </button>
        <div className={styles.rating}>
          路线难度打分↓
          <DifficultyStars value={stars} onChange={model.setStars} />
        </div>
      </div>
      <footer className={styles.footer}>
        <PillButton size="medium" disabled={!canSubmit} onClick={submit}>
          提交
        </PillButton>
      </footer>
    </Sheet>
  );
}
