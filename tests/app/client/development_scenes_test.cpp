/*
 * Plays the development scenes in the content folder for a moment each, saves their frames as
 * pictures and takes a picture's file size as the sign that something was drawn. The benchmark and
 * the scenes that belong to studies are left out.
 */
#include "app/client/development_scenes.h"

#include "app/client/client_test.h"
#include "app/client/match_window.h"
#include "app/studies/study.h"
#include "engine/core/application.h"
#include "engine/render/texture.h"

namespace app {
namespace {

using DevelopmentScenesTest = ClientTest;

TEST_F(DevelopmentScenesTest, EachDrawsAPicture) {
  for (const auto& file : std::filesystem::directory_iterator(core::Folders::Content() / "scenes")) {
    const std::string name = file.path().stem();
    if (name == "BenchmarkScene" || std::ranges::count(Study::All(), name, &Study::Kind::Name) > 0) continue;
    SCOPED_TRACE(name);
    const auto pictures = core::Folders::Data() / name;
    PlayScene(name, {.Frames = pictures, .FirstFrame = 0.4, .Seconds = 0.1, .Width = 135, .Height = 293});
    EXPECT_FALSE(core::Application::IsQuitting());
    // Stays zero if no picture was written, so a missing file fails the check below as well.
    size_t size = 0;
    for (const auto& picture : std::filesystem::directory_iterator(pictures))
      if (picture.path().extension() == ".png") size = picture.file_size();
    EXPECT_GT(size, 2000u);  // a picture of a single colour is smaller
  }
}

}  // namespace
}  // namespace app
