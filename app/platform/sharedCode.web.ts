type LoadBundle = (path: string) => Promise<void>;

const page = globalThis as { LUMENO_SHARED_CODE?: string; __loadBundleAsync?: LoadBundle };

/**
 * Loads the code that several screens share with the first screen that is opened, not with the page. So the first load
 * doesn't grow with the number of screens.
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
