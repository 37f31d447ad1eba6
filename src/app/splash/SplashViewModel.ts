import { navigation } from '#/navigation/navigator';
import { isProfileCompletionPending } from '#/services/profileCompletion';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { openWeChatMiniProgram } from '#/widgets/wechat/weChat';
import { findMainLocation } from '../mainLocation';
import { type PreloadedSplashAd, preloadSplashAd } from './ads/splashAdCache';

export class SplashViewModel extends BaseViewModel {
  ad: PreloadedSplashAd | undefined;
  /** An object URL for the file of the ad. */
  adUrl = '';
  /** Taps open the ad only while it is visible. */
  isAdShown = false;
  /** In seconds. The page closes one second after 0. */
  countdown = 1;
  private isLeaving = false;
  private mainLocation = '/';

  override async onStart() {
    // The page doesn't wait for the result, since its countdown takes longer.
    void findMainLocation().then((location) => {
      this.mainLocation = location;
    });
    try {
      this.ad = await preloadSplashAd();
    } catch (error) {
      console.debug('no splash ad:', error);
    }
    if (this.isDisposed) return;
    if (this.ad) {
      this.countdown = this.ad.duration;
      this.adUrl = URL.createObjectURL(this.ad.file);
      this.track(() => URL.revokeObjectURL(this.adUrl));
    }
    const timer = setInterval(() => this.countDown(), 1000);
    this.track(() => clearInterval(timer));
    this.notify();
  }

  readonly showAd = () => {
    this.isAdShown = true;
    this.notify();
  };

  /** Opens WeChat above the main page, so that the user returns to it. */
  readonly openAd = async () => {
    const path = this.isAdShown ? this.ad?.path : undefined;
    const hasLeft = await this.leave();
    if (hasLeft && path !== undefined) openWeChatMiniProgram(path);
  };

  /** Returns false if the page is already closing. */
  readonly leave = async (): Promise<boolean> => {
    if (this.isLeaving || this.isDisposed) return false;
    this.isLeaving = true;
    const isPending = await isProfileCompletionPending();
    navigation.replaceLocation(isPending ? '/complete_profile' : this.mainLocation);
    return true;
  };

  private countDown() {
    if (this.countdown > 0) this.countdown -= 1;
    else this.leave();
    this.notify();
  }
}
