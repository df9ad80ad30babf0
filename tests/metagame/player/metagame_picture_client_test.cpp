/*
 * Uploads files to the back end's object storage and checks which of them the picture client shows
 * and which it replaces with the placeholder. It also checks what is remembered: pictures and
 * lasting failures are, but a lost connection isn't.
 */
#include "metagame/player/metagame_picture_client.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/render/texture.h"
#include "metagame/online_player.h"

namespace metagame {
namespace {

using MetagamePictureClientTest = OnlineTest;

TEST_F(MetagamePictureClientTest, OnlySmallPicturesOfStrangersAreShown) {
  const logging::Capture log;
  StartBackend();
  // Spaces after the end of the PNG make the file heavier without changing the picture.
  const auto store = [&](const std::string& name, int width, size_t padding = 0) {
    const auto file = core::Folders::Data() / "picture.png";
    render::Texture(width, 4).SavePng(file);
    return Store("pictures/" + name, *core::ReadFile(file) + std::string(padding, ' '));
  };
  const auto cache = std::make_shared<PictureCache>();
  const auto placeholder = std::make_shared<ui::Sprite>(std::make_shared<render::Texture>(1, 1));
  const MetagamePictureClient client(cache, "", placeholder);

  const std::string good = store("good.png", 64);
  const PlayerPicture picture = Wait(client.GetPicture(good));
  ASSERT_NE(picture, placeholder);
  EXPECT_EQ(picture->Size().x, 64);
  EXPECT_EQ(client.GetCachedPictureOrPlaceholder(good), picture);

  // In turn: no address, one pixel wider than 2048, 2 MiB of padding, a file that is no image, and
  // a file that doesn't exist.
  const std::string bad[] = {"", store("wide.png", 2049), store("heavy.png", 64, 2 << 20),
                             Store("pictures/text.png", "no picture"), good + ".missing"};
  for (const std::string& url : bad) {
    EXPECT_EQ(Wait(client.GetPicture(url)), placeholder) << url;
    // A task that has ended at once means that the refusal was remembered and nothing was
    // downloaded again.
    EXPECT_TRUE(client.GetPicture(url).IsEnded()) << "asked again for " << url;
  }
  // Nothing is expected to listen on this port, so the connection itself fails and no answer about
  // the picture arrives.
  const char* const away = "http://127.0.0.1:1/later.png";
  for (int i = 0; i < 2; ++i) EXPECT_EQ(Wait(client.GetPicture(away)), placeholder);
  const auto isAway = [&](const std::string& line) { return line.find(away) != std::string::npos; };
  EXPECT_EQ(std::ranges::count_if(log.Lines(), isAway), 2) << "the connection may be back: ask again";
}

}  // namespace
}  // namespace metagame
