import { nameFile, saveLocalFileToAlbum } from '#/platform/album/album';
import type { MapViewController } from '#/platform/map/MapViewController';
import { addLocalFile, getLocalFile, releaseLocalFile } from '#/platform/media/localFiles';
import { recordCanvas } from '#/platform/recorder/recordCanvas';
import { shareByPhone } from '#/platform/share/shareByPhone';
import type { WeChatScene } from '#/platform/wechat/weChatRequest';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import { renderPoster } from '#/widgets/poster/posterCanvas';
import { showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { openWeChatApp, shareImageToWeChat } from '#/widgets/wechat/weChat';
import type { ActivityShareArgs } from '../routes';
import { drawWorkoutPoster, posterSize, type WorkoutPoster } from './drawWorkoutPoster';
import { preparePoster } from './preparePoster';

export type ShareMediaKind = 'photo' | 'video';

/** The track grows in this time, however long the workout was. Then the last picture stays for a moment. */
const growingMs = 4000;
const restingMs = 800;
const photoScale = 2;

export class ActivityShareViewModel extends BaseViewModel {
  kind: ShareMediaKind;
  /** False without a track, and after a failed recording. */
  canHaveVideo: boolean;
  poster: WorkoutPoster | undefined;
  /** Paths of local files. Undefined until they are created. */
  imagePath: string | undefined;
  videoPath: string | undefined;

  constructor(readonly workout: ActivityShareArgs) {
    super();
    this.canHaveVideo = workout.way.length > 0;
    this.kind = this.canHaveVideo ? 'video' : 'photo';
  }

  setShareMediaKind(kind: ShareMediaKind): void {
    this.kind = kind;
    this.notify();
  }

  async drawPhoto(map: MapViewController): Promise<void> {
    try {
      const poster = await preparePoster(this.workout, map);
      this.imagePath = this.keep(await takePhoto(poster), '运动成绩');
      this.poster = poster;
      this.notify();
    } catch (error) {
      console.warn('no picture of the workout:', error);
      if (!this.isDisposed) showTextToast('图片没有画好，请稍后重试');
    }
  }

  /** Animates the track on the canvas and records it as a video. `signal` cancels it when the user leaves. */
  async recordReplay(canvas: HTMLCanvasElement, signal: AbortSignal): Promise<void> {
    const { poster } = this;
    const context = canvas.getContext('2d', { alpha: false });
    if (!poster || !context) return;
    const draw = (elapsedMs: number) =>
      drawWorkoutPoster(context, poster, Math.min(1, elapsedMs / growingMs));
    try {
      const durationMs = growingMs + restingMs;
      const video = await recordCanvas(canvas, { durationMs, draw, signal });
      if (signal.aborted) return;
      this.videoPath = this.keep(video, '轨迹视频');
    } catch (error) {
      if (signal.aborted) return;
      console.debug('no video:', error);
      showTextToast('这台手机录不了视频，可以分享图片');
      this.canHaveVideo = false;
      this.kind = 'photo';
    }
    this.notify();
  }

  async share(scene: WeChatScene): Promise<void> {
    const path = this.findFile();
    if (!path) return;
    const file = getLocalFile(path);
    if (this.kind === 'photo') {
      await shareImageToWeChat(file, scene);
      return;
    }
    // WeChat accepts no videos from other apps, so the user has to choose the video from the album there.
    if (await shareByPhone(file)) return;
    if (await saveLocalFileToAlbum(path)) showTextToast('视频已保存到相册');
    await openWeChatApp();
  }

  async save(): Promise<void> {
    const path = this.findFile();
    if (path && (await saveLocalFileToAlbum(path))) showTextToast('保存成功');
  }

  private findFile(): string | undefined {
    const path = this.kind === 'photo' ? this.imagePath : this.videoPath;
    if (!path)
      showTextToast(this.kind === 'photo' ? '图片还没有画好，请稍等' : '视频还没有录好，请稍等');
    return path;
  }

  /** Adds the file to the local files, under a name that the user recognizes among the downloads. */
  private keep(file: File, title: string): string {
    const { type } = file;
    const startedAt = readTime(this.workout.activity.startTime);
    const day = startedAt ? formatDateWithPattern(startedAt, DateDisplayFormat.dayLong) : '';
    const name = nameFile(`Peltra${title}${day}`, type);
    const path = addLocalFile(new File([file], name, { type }));
    this.track(() => releaseLocalFile(path));
    return path;
  }
}

const takePhoto = (poster: WorkoutPoster): Promise<File> =>
  renderPoster({ ...posterSize, scale: photoScale }, 'image/jpeg', (context) =>
    drawWorkoutPoster(context, poster),
  );
