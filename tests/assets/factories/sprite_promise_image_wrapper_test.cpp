/*
 * Drives one image through several sprite promises and watches its colour, its visibility and the
 * loader beside it. The wrapper follows only the promise set last, and it changes the image while
 * waiting, so it must put back what it found.
 */
#include "assets/factories/sprite_promise_image_wrapper.h"

#include "assets/bundles/library_test.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "ui/art/icons.h"

namespace assets {
namespace {

TEST_F(LibraryTest, ImagesShowTheLastPromiseAndGetTheirColourBack) {
  ui::art::ProvideIcons();
  constexpr core::Color red{1, 0, 0};
  Publish();
  const auto library = Start();
  auto& canvas = ui::Canvas::Create("Canvas");
  auto& image = ui::RectTransform::Create("image", &canvas.GetTransform()).GetObject().Add<ui::Image>();
  // A colour other than the default shows whether the wrapper restores the image's own.
  image.color = red;
  auto& loader = CircularLoaderView::Create(canvas.GetTransform());
  const auto promise = [&] {
    return std::make_shared<AssetPromise<ui::Sprite>>("lakeassetbundle", "Lake", library);
  };
  const auto first = promise(), second = promise();
  const auto sprite = ui::Sprites::Find("gem");
  {
    SpritePromiseImageWrapper wrapper(image, loader);
    wrapper.KeepImageVisibleWhileLoading = true;
    wrapper.SetSprite(first);
    wrapper.SetSprite(second);
    // The first promise has been replaced, so its late answer must neither show the coin nor end
    // the waiting.
    first->Complete(ui::Sprites::Find("coin"));
    EXPECT_NE(image.color, red);
    EXPECT_TRUE(loader.GetObject().IsActive());
    second->Complete(sprite);
    EXPECT_EQ(image.sprite, sprite);
    EXPECT_EQ(image.color, red);
    EXPECT_FALSE(loader.GetObject().IsActive());
    wrapper.KeepImageVisibleWhileLoading = false;
    // This promise is never completed. The wrapper goes out of scope while still waiting, and must
    // hide the loader as it does.
    wrapper.SetSprite(promise());
    EXPECT_FALSE(image.IsEnabled());
  }
  EXPECT_FALSE(loader.GetObject().IsActive());
  SpritePromiseImageWrapper wrapper(image);
  // The second promise is already complete, so the image that was left disabled is shown at once,
  // here without a loader.
  wrapper.SetSprite(second);
  EXPECT_TRUE(image.IsEnabled());
}

}  // namespace
}  // namespace assets
