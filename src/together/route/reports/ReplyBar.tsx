/*
 * Renders the reply form and hands its input to the view model, which holds the text, the photos
 * and the sending state. The component itself only remembers whether the user is writing, and
 * swaps the avatar for the photo button meanwhile. Focus drives that flag: entering the field sets
 * it, and leaving it for something else in the page clears it and tells the model.
 */
import { ImagePlus } from 'lucide-react';
import { type FormEvent, type PointerEvent, type RefObject, useState } from 'react';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { AppButton } from '#/widgets/controls/AppButton';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { TextField } from '#/widgets/input/TextField';
import { PostMediaGrid } from '#/widgets/media/PostMediaGrid';
import { Avatar } from '#/widgets/people/Avatar';
import { pickMedia } from '#/widgets/upload/pickMedia';
import { useViewModel } from '#/widgets/viewModel/hooks';
import type { RepliesViewModel } from './RepliesViewModel';
import styles from './reports.module.css';

interface ReplyBarProps {
  model: RepliesViewModel;
  field: RefObject<HTMLInputElement | null>;
}

/** The field for a reply, with at most one photo. */
export function ReplyBar({ model, field }: ReplyBarProps) {
  const { photos, text, answered, canSend, isSending } = useViewModel(model);
  const [isWriting, setIsWriting] = useState(false);
  // Also keeps the limit of one photo: the picker is asked for one, and its button is gone as soon
  // as there is an entry.
  const hasPhoto = photos.entries.length > 0;
  // Undefined while no comment is being answered. The placeholder then invites a general reply.
  const name = answered?.authorName;

  function leaveField() {
    // Another window, for example the phone's file picker, has the focus. The field gets it back.
    if (document.activeElement === field.current) return;
    setIsWriting(false);
    model.leaveField();
  }

  function submit(event: FormEvent) {
    // Without this, the browser would submit the form itself and load a new page.
    event.preventDefault();
    void model.send();
  }

  return (
    <form className={styles.bar} onSubmit={submit} aria-busy={isSending}>
      {hasPhoto && (
        <div className={styles.picked} inert={isSending}>
          <PostMediaGrid model={photos} tileSize={56} />
        </div>
      )}
      <div className={styles.line} onPointerDown={keepFocus}>
        {!isWriting && (
          <Avatar url={getService(UserProfileStore).getCurrentUserProfile()?.avatarUrl} size={32} />
        )}
        <TextField
          ref={field}
          className={styles.field}
          value={text}
          onChange={model.setText}
          onFocus={() => setIsWriting(true)}
          onBlur={leaveField}
          readOnly={isSending}
          placeholder={name ? `回复 ${name}` : '和大家讨论下路线...'}
          aria-label="回复"
          enterKeyHint="send"
        />
        {isWriting && !hasPhoto && (
          <IconLabelButton
            icon={<ImagePlus size={20} />}
            name="添加照片"
            onClick={async () => photos.addPickedMedia(await pickMedia('gallery', 1, 'image'))}
          />
        )}
        {canSend && (
          <AppButton kind="primary" disabled={isSending}>
            发送
          </AppButton>
        )}
      </div>
    </form>
  );
}

/** Keeps the focus in the field when a button is pressed, so that the keyboard stays open. */
function keepFocus(event: PointerEvent): void {
  // A press on the input keeps its default action, so a tap can still place the caret. The target
  // may also be the icon inside a button, which is why the check is for the input and not for
  // buttons.
  if (!(event.target instanceof HTMLInputElement)) event.preventDefault();
}
