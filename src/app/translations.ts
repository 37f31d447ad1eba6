import { ValueNotifier } from '#/services/notifier';

/** Texts that exist in two languages. All other texts are Chinese and are written in their pages. */
const zh = {
  core: {
    slogan: 'Peltra，一起玩',
    navigation: { bottom: { peltra: 'Peltra', ticket: '票夹', messages: '消息', profile: '我的' } },
  },
  auth: { slogan: 'Peltra，就好玩' },
};

export type AppTranslations = typeof zh;

const en: AppTranslations = {
  core: {
    slogan: 'Hava Fun',
    navigation: {
      bottom: { peltra: 'peltra', ticket: 'ticket', messages: 'messages', profile: 'profile' },
    },
  },
  auth: { slogan: 'Have fun' },
};

const translations = { zh, en };

export type AppLocale = keyof typeof translations;

/** A language tag. "und" until the app has started. */
export const currentLocale = new ValueNotifier('und');

/** Returns Chinese for languages without texts. */
export function resolveAppLocale(languageTag: string): AppLocale {
  return new Intl.Locale(languageTag).language === 'en' ? 'en' : 'zh';
}

export function currentTranslations(): AppTranslations {
  return translations[resolveAppLocale(currentLocale.getValue())];
}
