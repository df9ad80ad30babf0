#include "ui/screens/common/character_picture.h"

#include <gtest/gtest.h>

#include "assets/characters/look.h"
#include "engine/core/engine_test.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "presentation/characters/character_menu_visual.h"

namespace ui {
namespace {

struct CharacterPictureTest : core::EngineTest {
  CharacterPicture& Add(theme::Parent parent, core::Vector2 at) {
    auto& picture = CharacterPicture::Create(parent, {300, 500});
    theme::RectOf(picture).SetOffset(at);
    picture.Setup(assets::Look{});
    return picture;
  }
  // Returns the characters that each camera sees in this frame.
  std::vector<std::set<const core::Transform*>> Draw() {
    std::vector<std::set<const core::Transform*>> seen;
    const core::Connection listening = render::Camera::AnyAfterRendering().Add([&](render::Camera&) {
      auto& characters = seen.emplace_back();
      for (const auto* body : core::Scene::FindAll<render::SkinnedMeshRenderer>())
        if (body->IsRunning()) characters.insert(body->GetTransform().Parent());
    });
    core::Frame::Step();
    render::Screen::Draw();
    return seen;
  }
  Canvas& canvas = Canvas::Create("Screen");
};

TEST_F(CharacterPictureTest, EachShowsItsOwnCharacterAlone) {
  Add(canvas, {-200, 0});
  CharacterPicture& second = Add(canvas, {200, 0});
  for (int frame = 0; frame < 2; ++frame) {
    const auto seen = Draw();
    ASSERT_EQ(seen.size(), 2u);
    EXPECT_EQ(seen[0].size(), 1u);
    EXPECT_EQ(seen[1].size(), 1u);
    EXPECT_NE(seen[0], seen[1]);
  }
  second.Setup(assets::Look{});  // replaces the former character
  EXPECT_EQ(core::Scene::FindAll<presentation::CharacterMenuVisual>().size(), 2u);
}

TEST_F(CharacterPictureTest, ACharacterAddedAfterTheUpdatesIsNotSeenInTheRestPose) {
  const core::Connection opening =
      core::Frame::Add(core::Phase::LateUpdate, "open", [&, isOpen = false]() mutable {
        if (!std::exchange(isOpen, true)) Add(canvas, {});
      });
  const auto pose = [&] {
    Draw();
    std::vector<core::Quaternion> turns;
    for (const core::SceneObject* part :
         core::Scene::FindFirst<presentation::CharacterMenuVisual>()->GetObject().Tree())
      turns.push_back(part->GetTransform().LocalRotation());
    return turns;
  };
  const auto first = pose(), second = pose();
  ASSERT_EQ(first.size(), second.size());
  for (size_t i = 0; i < first.size(); ++i) EXPECT_LT(Angle(first[i], second[i]), 5) << i;
}

TEST_F(CharacterPictureTest, OutOfSightNothingIsDrawn) {
  RectTransform& list = RectTransform::Create("List", &canvas.GetTransform());
  list.SetSize({400, 600});
  list.GetObject().Add<RectMask>();
  auto& group = list.GetObject().Add<Group>();
  CharacterPicture& picture = Add(list, {});
  EXPECT_EQ(Draw().size(), 1u);
  theme::RectOf(picture).SetOffset({0, 551});  // outside the visible part of the list
  EXPECT_EQ(Draw().size(), 0u);
  theme::RectOf(picture).SetOffset({0, 549});
  EXPECT_EQ(Draw().size(), 1u);
  group.alpha = 0;
  EXPECT_EQ(Draw().size(), 0u);
  group.alpha = 1;
  canvas.GetObject().SetActive(false);
  EXPECT_EQ(Draw().size(), 0u);
  canvas.GetObject().SetActive(true);
  EXPECT_EQ(Draw().size(), 1u);

  picture.GetObject().Destroy();
  core::Frame::Step();
  core::Frame::Step();
  EXPECT_TRUE(core::Scene::FindAll<presentation::CharacterMenuVisual>(core::Including::Inactive).empty());
}

}  // namespace
}  // namespace ui
