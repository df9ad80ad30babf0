#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/text.h"
#include "foundation/client/events/scriptable_event.h"
#include "foundation/client/quality_wrapper.h"
#include "presentation/boards/gadsme_court_ads.h"

namespace presentation {
namespace {

using core::SceneObject;

struct CourtBoardsTest : core::EngineTest {
  CourtBoardsTest() {
    InGameCourtAdsHandler::Create(arena, {&words});
    GadsmeSDK::Init({}, {std::make_shared<CourtBoard>(CourtBoard{"ONE"}),
                         std::make_shared<CourtBoard>(CourtBoard{"TWO"})});
    GadsmeInGameCourtAdsImplementation::refreshEnabled = true;
  }
  ~CourtBoardsTest() override {
    GadsmeSDK::Terminate();
    GadsmeInGameCourtAdsImplementation::refreshEnabled = false;
  }

  // Returns "b" for each visible board, "V" for a video, and "W" for the wall's own lettering.
  std::string Seen() const {
    core::Frame::Step();
    std::string seen = words.IsActive() ? "W" : "";
    for (const GadsmePlacement* board : arena.GetAllInChildren<GadsmePlacement>())
      if (board->IsRunning()) seen += board->isVideo ? "V" : "b";
    return seen;
  }
  size_t Frames() const {
    size_t frames = 0;
    for (const SceneObject* object : arena.Tree(core::Including::ActiveOnly))
      frames += object->name == "Frame";
    return frames;
  }
  static void Raise(const char* address) { foundation::ScriptableEventInstance(address).Instance->Raise(); }

  SceneObject& arena = SceneObject::Create("Arena");
  SceneObject& words = SceneObject::Create("WallWords", &arena.GetTransform());
};

TEST_F(CourtBoardsTest, ShowOnlyWhileAnAdsLibraryIsChosen) {
  EXPECT_EQ(Seen(), "W");
  InGameCourtAdsHandler::Choose({"gadsme"});
  EXPECT_EQ(Seen(), "bbbbbbbbbbb");
  EXPECT_EQ(Frames(), 11u);
  InGameCourtAdsHandler::Choose({"gadsme", true});
  EXPECT_EQ(Seen(), "bbbbbbbbbbb") << "the same library's stay as they are";
  InGameCourtAdsHandler::Choose({});
  EXPECT_EQ(Seen(), "W");
  InGameCourtAdsHandler::Choose({"gadsme", true});
  EXPECT_EQ(Seen(), "bbbbbVbbbbb");
  Raise(InGameCourtAdsHandler::LoadImagesEvent);
  EXPECT_EQ(Seen(), "bbbbbbbbbbb");
}

// Screens often create their court after the frame's updates, so the next picture already shows the boards.
TEST_F(CourtBoardsTest, AreNeverEmptyNotEvenInTheFirstPicture) {
  InGameCourtAdsHandler::Choose({"gadsme"});
  EXPECT_EQ(Frames(), 11u);
  for (const GadsmePlacement* board : arena.GetAllInChildren<GadsmePlacement>()) {
    if (!board->IsRunning()) continue;
    EXPECT_TRUE(board->GetObject().GetInChildren<render::SpriteRenderer>()->texture) << board->PlacementId();
  }
}

TEST_F(CourtBoardsTest, ArePaintedOnceAndAgainOnlyIfOperatorsChangeThem) {
  std::set<std::string> words;
  const auto grounds = [&] {
    Seen();
    std::set<std::shared_ptr<render::Texture>> seen;
    words.clear();
    for (const GadsmePlacement* board : arena.GetAllInChildren<GadsmePlacement>())
      if (board->IsRunning()) {
        seen.insert(board->GetObject().GetInChildren<render::SpriteRenderer>()->texture);
        words.insert(board->GetObject().GetInChildren<render::TextRenderer>()->text);
      }
    return seen;
  };
  InGameCourtAdsHandler::Choose({"gadsme"});
  const auto old = grounds();
  EXPECT_EQ(old.size(), 2u);
  GadsmeSDK::Init({}, {std::make_shared<CourtBoard>(CourtBoard{"THREE"})});
  const auto changed = grounds();
  EXPECT_EQ(words, std::set<std::string>{"THREE"});
  EXPECT_FALSE(old.contains(*changed.begin()));
  GadsmeSDK::RefreshStaticAds();
  EXPECT_EQ(grounds(), changed);
}

TEST_F(CourtBoardsTest, HaveNoFramesWithoutAds) {
  GadsmeSDK::Init({}, {});
  InGameCourtAdsHandler::Choose({"gadsme"});
  Seen();
  EXPECT_EQ(Frames(), 0u);
  GadsmeSDK::Terminate();
  InGameCourtAdsHandler::Choose({"gadsme"});
  EXPECT_EQ(Seen(), "W") << "nobody could fill them";
}

TEST_F(CourtBoardsTest, AWeakDeviceHasAPictureInPlaceOfTheVideo) {
  const int32_t usual = foundation::QualityWrapper::Level();
  foundation::QualityWrapper::SetQuality(0);
  InGameCourtAdsHandler::Choose({"gadsme", true});
  Seen();
  EXPECT_EQ(Seen(), "bbbbbbbbbbb");
  EXPECT_EQ(Frames(), 11u);
  foundation::QualityWrapper::SetQuality(usual);
}

TEST_F(CourtBoardsTest, ANewScoreBringsOtherAdsOnceOneHasBeenSeen) {
  std::vector<std::string> impressions;
  const core::Connection counting = GadsmeSDK::ImpressionEvent.Add(
      [&](const GadsmePlacement& board) { impressions.push_back(board.PlacementId()); });
  InGameCourtAdsHandler::Choose({"gadsme"});
  const auto first = [&] {
    Raise("ResyncInGameAdsEvent");
    Seen();
    return arena.GetInChildren<GadsmePlacement>()->GetObject().GetInChildren<render::TextRenderer>()->text;
  };
  const std::string before = first();
  EXPECT_EQ(first(), before);

  SceneObject& eye = SceneObject::Create("Eye");
  eye.GetTransform().SetPosition({0, 1, 14});  // in front of the middle board only
  auto& camera = eye.Add<render::Camera>();
  camera.fieldOfView = 20;
  foundation::ScriptableEventInstance<foundation::CameraScriptableEvent>("SwitchCameraEvent")
      .Instance->Raise(&camera);
  core::Frame::Step(0.3, 10);
  EXPECT_EQ(impressions, std::vector<std::string>{"Channel6"}) << "once";
  EXPECT_NE(first(), before);
}

}  // namespace
}  // namespace presentation
