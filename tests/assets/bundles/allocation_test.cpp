#include "assets/bundles/library_test.h"

static thread_local size_t allocations = 0;

[[gnu::noinline]] void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
// Used by std::stable_sort.
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
  ++allocations;
  return std::malloc(size);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace assets {

using BundleAllocations = LibraryTest;

TEST_F(BundleAllocations, AskingForALoadedBundleTakesNoMemory) {
  Publish();
  const auto library = Start();
  const auto ask = [&] {
    const size_t before = allocations;
    for (const char* name : {"docksassetbundle.unity3d", "docksassetbundle", "viewsassetbundle.unity3d"}) {
      EXPECT_FALSE(library->WillNeedLoad(name).NeedsLoad);
      EXPECT_TRUE(library->LoadAssetBundle(name, BundleLoadIntent::ByDemand).Get());
      EXPECT_TRUE(
          library->GetLoadedAssetBundleWrapper(name)->ContainsAsset(name[0] == 'd' ? "Docks" : "Card"));
    }
    return allocations - before;
  };
  EXPECT_TRUE(Load(*library, "docksassetbundle"));
  ask();
  EXPECT_EQ(ask(), 0u);
}

}  // namespace assets
