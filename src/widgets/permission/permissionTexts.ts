/*
 * Holds the Chinese wording and the icon for each kind of permission. The explanation dialog
 * builds its heading from the titles and its body from the purposes and hints, while the settings
 * guide and the toast for restricted permissions use the titles alone.
 */
import {
  BatteryCharging,
  Bell,
  Camera,
  FolderOpen,
  Images,
  type LucideIcon,
  MapPin,
  Mic,
} from 'lucide-react';

/** Part of the keys under which refusals are stored: don't rename. */
export type AppPermissionKind =
  | 'location'
  | 'locationAlways'
  | 'camera'
  | 'storage'
  | 'microphone'
  | 'notification'
  | 'mediaRead'
  | 'saveToGallery'
  | 'ignoreBatteryOptimizations';

interface PermissionTexts {
  /**
   * Gets inserted into longer phrases, such as '开启位置访问', so it must be a short noun.
   */
  title: string;
  icon: LucideIcon;
  /** The purpose, shown in the explanation. */
  text: string;
  /** Where to allow it after the browser has stopped asking. */
  settingsHint: string;
}

/**
 * The `Record` type makes a new kind fail to compile until it has texts here. Kinds without a
 * platform permission, such as 'storage', count as granted, so `requestAppPermissions` never
 * explains them.
 */
export const permissionRationaleTexts: Record<AppPermissionKind, PermissionTexts> = {
  location: {
    title: '位置',
    icon: MapPin,
    text: '获取位置权限，为您推荐附近的活动',
    settingsHint: '请在"设置-权限"允许使用位置信息',
  },
  locationAlways: {
    title: '后台定位',
    icon: MapPin,
    text: '获取后台位置权限，为您推荐更准确的运动数据',
    settingsHint: '请在"设置-权限-定位"[始终允许]使用位置信息',
  },
  camera: {
    title: '相机',
    icon: Camera,
    text: '获取相机权限，拍摄照片作为您的头像，以及在聊天室发送照片，发布活动添加照片或者视频',
    settingsHint: '请在"设置-权限"允许访问您的相机',
  },
  storage: {
    title: '存储',
    icon: FolderOpen,
    text: '获取存储权限，存储拍摄的照片，保存应用内的图片',
    settingsHint: '请在"设置-权限"允许访问您的照片、视频和音频',
  },
  microphone: {
    title: '麦克风',
    icon: Mic,
    text: '获取麦克风权限，在聊天室发送语音消息',
    settingsHint: '请在"设置-权限"允许访问您的麦克风',
  },
  notification: {
    title: '通知',
    icon: Bell,
    text: '获取通知权限，方便您接收聊天室离线新消息通知',
    settingsHint: '请在"设置-权限"允许通知',
  },
  mediaRead: {
    title: '照片/视频',
    icon: Images,
    text: '获取相册权限，读取相册图片作为头像，聊天室发送图片或者视频，发布活动添加图片或者视频',
    settingsHint: '请在"设置-权限"允许访问您的照片、视频和音频',
  },
  saveToGallery: {
    title: '保存到相册',
    icon: Images,
    text: '保存文件到相册',
    settingsHint: '请在"设置-权限"允许写入外部存储',
  },
  ignoreBatteryOptimizations: {
    title: '后台运行',
    icon: BatteryCharging,
    text: '后台运行',
    settingsHint: '请在"设置-权限"允许后台运行',
  },
};
