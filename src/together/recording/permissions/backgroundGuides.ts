/*
 * Holds the texts of the guides for keeping the app alive in the background, by kind of guide.
 * Each guide is a page title and its steps in order; the intro page looks one up and draws the
 * entry and the switches of each step below its text.
 */
import type { BackgroundGuideKind } from '../routes';

export interface GuideStep {
  /**
   * Also the React key of the step, so it must be unique within a guide. It holds its own step
   * number.
   */
  title: string;
  /** The entry to tap on the settings page. */
  entry?: string;
  /** The switches to turn on. */
  switches?: readonly string[];
}

interface BackgroundGuide {
  title: string;
  steps: readonly GuideStep[];
}

const backgroundTitle = '开启后台运行权限';
const batteryTitle = '设置省电模式自启动权限';

/**
 * The Record type demands a guide for each kind, so a new kind in the routes doesn't compile until
 * its steps are written here.
 */
export const backgroundGuides: Record<BackgroundGuideKind, BackgroundGuide> = {
  xiaomibackground: {
    title: backgroundTitle,
    steps: [{ title: '1.在应用信息中进入「耗电管理」', entry: '耗电管理' }],
  },
  xiaomibattery: {
    title: batteryTitle,
    steps: [
      {
        title: '1.在系统设置中进入「应用智能省电」，点击进入「Peltra」',
        entry: '应用智能省电',
      },
      { title: '2.在系统设置中进入「应用智能省电」，点击进入「Peltra」', entry: 'Peltra' },
    ],
  },
  huaweiautostart: {
    title: batteryTitle,
    steps: [
      { title: '1.在手机管家中进入「电池」', entry: '电池' },
      { title: '2.在应用耗电列表中点击进入「Peltra」', entry: 'Peltra' },
      { title: '3.点击进入「启动管理」', entry: '启动管理' },
      {
        title: '关闭「自动管理」，打开「手动管理」中所有启动权限',
        switches: ['允许自启动', '允许关联启动', '允许后台活动'],
      },
    ],
  },
  oppoautostart: {
    title: batteryTitle,
    steps: [
      { title: '1.在应用信息中进入「耗电管理」', entry: '耗电管理' },
      {
        title: '2.在耗电列表中允许以下三个启动权限',
        switches: ['允许完全后台行为', '允许应用自启动', '允许应用关联启动'],
      },
    ],
  },
  vivobackground: {
    title: backgroundTitle,
    steps: [
      { title: '1.在系统设置的「权限管理」中，进入「Peltra」', entry: 'Peltra' },
      { title: '2.点击进入「单项权限设置」', entry: '单项权限设置' },
      { title: '3.开启「Peltra」的自启动权限', switches: ['自启动'] },
    ],
  },
  vivobattery: {
    title: batteryTitle,
    steps: [
      { title: '1.在系统设置中进入「电池」', entry: '电池' },
      { title: '2.点击进入「后台高耗电」', entry: '后台高耗电' },
      { title: '3.打开「Peltra」的「允许后台高耗电」权限', switches: ['Peltra'] },
    ],
  },
};
