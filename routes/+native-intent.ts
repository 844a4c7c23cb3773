/** No link from outside opens a screen by its name: the app begins where its person begins. */
export const redirectSystemPath = (): string => '/';
