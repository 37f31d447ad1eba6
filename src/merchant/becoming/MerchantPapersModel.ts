import { PersonalDraft } from '#/data/stores/PersonalDraft';
import { describeRpcError } from '#/data/viewState';
import { getLocalFile, releaseLocalFile } from '#/platform/media/localFiles';
import { showTextToast } from '#/widgets/toast/toasts';
import { type MediaPickSource, pickMedia } from '#/widgets/upload/pickMedia';
import { uploadImageFile } from '#/widgets/upload/uploadMedia';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { papersKind } from '../shared/forgetMerchant';
import { drawPreview } from './drawPreview';
import {
  emptyPapers,
  type FormKind,
  hasMerchantFormInput,
  type Papers,
  type PhotoName,
  type TextName,
} from './papers';

/** 'photos' is the draft for the new photos of an existing account. */
type DraftName = FormKind | 'photos';

interface Upload {
  /** The picked file, shown during the upload. */
  localUri: string;
  transfer: AbortController;
}

/** The texts and photos of an application, stored as a draft until it is sent or given up. */
export class MerchantPapersModel extends BaseViewModel {
  papers = emptyPapers;
  private readonly draft: PersonalDraft<Papers>;
  private uploads: Partial<Record<PhotoName, Upload>> = {};

  constructor(draftName: DraftName) {
    super();
    this.draft = new PersonalDraft(papersKind, draftName);
    this.track(() => this.endUploads());
  }

  override onStart(): void {
    void this.restore();
  }

  get isUploading(): boolean {
    return Object.keys(this.uploads).length > 0;
  }

  /** Whether the page should ask before it closes. */
  get hasInput(): boolean {
    return this.isUploading || hasMerchantFormInput(this.papers);
  }

  /** Shows a photo that is being uploaded in place of the old one, which stays if the upload fails. */
  showPhoto(name: PhotoName): { src: string | undefined; isUploading: boolean } {
    const upload = this.uploads[name];
    const src = upload?.localUri ?? this.papers.photos[name]?.preview;
    return { src, isUploading: Boolean(upload) };
  }

  enterText(name: TextName, text: string): void {
    const { texts } = this.papers;
    this.change({ ...this.papers, texts: { ...texts, [name]: text } });
  }

  async pickPhoto(name: PhotoName, source: MediaPickSource): Promise<void> {
    const [item] = await pickMedia(source, 1, 'image');
    if (!item) return;
    if (this.isDisposed) releaseLocalFile(item.localUri);
    else await this.uploadPhoto(name, item.localUri);
  }

  /** Deletes the draft and aborts the uploads. */
  readonly forget = async (): Promise<void> => {
    this.endUploads();
    await this.draft.forget();
  };

  /** A newer pick aborts the upload. A failure keeps the old photo. */
  private async uploadPhoto(name: PhotoName, localUri: string): Promise<void> {
    this.uploads[name]?.transfer.abort();
    const transfer = new AbortController();
    const { signal } = transfer;
    this.setUpload(name, { localUri, transfer });
    try {
      const file = getLocalFile(localUri);
      const scenario = name === 'license' ? 'verify_license' : 'verify_id_card';
      const { objectId } = await uploadImageFile(file, scenario, { signal });
      const preview = await drawPreview(file);
      if (signal.aborted) return;
      const photos = { ...this.papers.photos, [name]: { objectId, preview } };
      this.change({ ...this.papers, photos });
    } catch (error) {
      if (!signal.aborted) showTextToast(`照片没有上传：${describeRpcError(error)}`);
    } finally {
      if (this.uploads[name]?.transfer === transfer) this.setUpload(name, undefined);
      releaseLocalFile(localUri);
    }
  }

  private endUploads(): void {
    for (const { transfer } of Object.values(this.uploads)) transfer.abort();
  }

  private setUpload(name: PhotoName, upload: Upload | undefined): void {
    const { [name]: _, ...others } = this.uploads;
    this.uploads = upload ? { ...others, [name]: upload } : others;
    this.notify();
  }

  private change(papers: Papers): void {
    this.papers = papers;
    this.notify();
    void this.draft.keep(papers);
  }

  /** Keeps input that is newer than the draft. */
  async restore(): Promise<void> {
    const kept = await this.draft.read();
    if (!kept) return;
    const { texts, photos } = this.papers;
    this.papers = {
      texts: { ...kept.texts, ...texts },
      photos: { ...kept.photos, ...photos },
    };
    this.notify();
  }
}
