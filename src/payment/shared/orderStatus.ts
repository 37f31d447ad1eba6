/** The states that the app handles. In all others, the backend is still working. */
export const OrderStatus = { create: 100, pay: 200, cancel: 400, close: 600 } as const;
