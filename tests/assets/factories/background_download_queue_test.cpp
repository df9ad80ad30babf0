/*
 * Gives the queue a mix of tags, bundle names and unknown entries, with one published bundle
 * damaged, and starts it twice. What can be fetched arrives in the listed order, and neither the
 * unknown entries nor the damaged bundle hold up the rest.
 */
#include "assets/factories/background_download_queue.h"

#include "assets/bundles/library_test.h"

namespace assets {
namespace {

TEST_F(LibraryTest, WhatOperatorsNameIsFetchedInTheirOrderOnce) {
  Write("roadassetbundle/road", R"({"Road": {"type": "Card"}})");
  Publish();
  settings.BackgroundDownloadQueue = {
      .Enabled = true,
      .BundlesAndTagsToDownload = {"#Shop", "nobodysassetbundle", "docksassetbundle", "#Unknown",
                                   "lakeassetbundle"}};
  const auto library = Start();
  const auto broken = Published("roadassetbundle.unity3d");
  core::ReplaceFile(broken, core::ReadFile(broken)->substr(1));
  const auto shop = [] { return Names{"roadassetbundle", "lakeassetbundle"}; };
  const auto queue = core::Make<BackgroundDownloadQueue>(library, configuration,
                                                         BackgroundDownloadQueue::Tags{{"#Shop", shop}});
  queue->StartDownloadingBundles();
  EXPECT_TRUE(Until([&] { return downloads.size() == 2; }));
  // Lake is listed twice, through #Shop and by name, but is fetched once, at its earlier place
  // before docks.
  EXPECT_EQ(TakeDownloads(), (Names{"lake", "docks"}));
  queue->StartDownloadingBundles();
  // The second start brings no downloads to wait for, so the test waits for failures instead.
  EXPECT_TRUE(Until([&] { return failures.size() == 8; }));
  EXPECT_EQ(TakeDownloads(), Names{});
}

}  // namespace
}  // namespace assets
