type LoadBundle = (path: string) => Promise<void>;

const page = globalThis as { LUMENO_SHARED_CODE?: string; __loadBundleAsync?: LoadBundle };

/**
 * The code that several screens share comes with the first screen that is opened, not with the page:
 * so the first load stays as it is, however many screens there are.
 */
export function loadSharedCodeLater(): void {
  const { LUMENO_SHARED_CODE: shared, __loadBundleAsync: load } = page;
  if (!shared || !load) return;
  let loading: Promise<void> | undefined;
  page.__loadBundleAsync = async path => {
    loading ??= load(shared).catch(error => {
      loading = undefined;
      throw error;
    });
    await loading;
    await load(path);
  };
}
