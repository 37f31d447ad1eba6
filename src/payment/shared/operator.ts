const env: Record<string, string | undefined> = import.meta.env;

/** The company behind the platform, as contracts name it. */
export const operatorName = env.VITE_OPERATOR_NAME ?? '佩途（杭州）体育科技有限公司';
