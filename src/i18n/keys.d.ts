import type { DefaultNamespace, Namespace } from 'i18next';
import type az from './az';

type Paths<T, At extends string = ''> = {
  [K in keyof T & string]: T[K] extends string | readonly string[] ? `${At}${K}` : Paths<T[K], `${At}${K}.`>;
}[keyof T & string];

/** A key asked for with `count` or `context` is written without its form. */
type Plain<K> = K extends `${infer Base}_${'one' | 'few' | 'many' | 'other' | 'android'}` ? K | Base : K;

export type TextKey = Plain<Paths<typeof az>>;

declare module 'i18next' {
  /** What nearly all calls are. The general way through the types takes the compiler twice as long. */
  interface TFunction<Ns extends Namespace = DefaultNamespace, KPrefix = undefined> {
    (key: TextKey, options?: Record<string, unknown> & { returnObjects?: never; defaultValue?: never }): string;
    (key: TextKey, other: string): string;
  }
  interface CustomTypeOptions {
    keySeparator: false; // the type lists whole paths; the lookup follows them section by section
    returnNull: false;
    resources: { translation: Record<TextKey, string> };
  }
}
