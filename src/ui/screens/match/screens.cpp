#include "assets/characters/look.h"
#include "assets/procedural/court.h"
#include "engine/core/folders.h"
#include "engine/core/routine.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "match/simulation/config/gameplay_content.h"
#include "modes/practice/practice_views.h"
#include "presentation/camera/character_matchmaking_cinematic_controller.h"
#include "presentation/camera/gameplay_matchmaking_cinematic_controller.h"
#include "presentation/camera/official_review_camera.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/effects/court_lines_visual.h"
#include "presentation/endmatch/result_view.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/messages/referee_message_view.h"
#include "presentation/hud/tutorial_gameplay_introduction.h"
#include "presentation/input/swipe_calibration_view.h"
#include "ui/screens/screen_list.h"
#include "ui/theme/widgets.h"

namespace ui {

namespace {

using presentation::ShownChampion;

ViewController::Pointer MakeIntroduction(const Services&) {
  constexpr float seconds = 3;
  return core::Make<presentation::TutorialGameplayIntroductionViewController>(
      presentation::GameplayScoresView::Player{"Maya", ShownChampion::OfLook("Maya")},
      presentation::GameplayScoresView::Player{"Tarek", ShownChampion::OfLook("Tarek")}, seconds);
}

// Two players as they present themselves before their match.
ViewController::Pointer MakeMatchmakingCinematic(const Services& services) {
  constexpr float depth = 9;
  const core::Vector2 size{Canvas::ScreenSize().x, Canvas::ScreenSize().y / 2};
  const auto content =
      match::GameplayContent::Load(core::Folders::Content() / "gameplay", services->Configuration);
  const std::shared_ptr<const match::AnimationMetadata> metadata(content, &content->Animations);
  const core::Ref<core::SceneObject> stage = &core::SceneObject::Create("Stage");
  const core::Ref<Canvas> canvas = &Canvas::Create("MatchmakingCinematic", depth);
  const auto image = [&](float y, core::Color back) -> Image& {
    theme::Place(theme::CreatePanel(*canvas, size, Surface(back)), {0, y}, size);
    return theme::Place(theme::CreatePanel(*canvas, size, Surface(core::Color::Clear)), {0, y}, size);
  };
  Image& bottom = image(-size.y / 2, theme::Rgb(0x2F7FE6));
  Image& top = image(size.y / 2, theme::Rgb(0xF08A3C));
  const auto character = [&](const char* look, float z) -> presentation::CharacterGameplayVisual& {
    auto& made = presentation::CharacterGameplayVisual::Create(assets::Look::Named(look), 0, metadata,
                                                               &stage->GetTransform());
    made.GetTransform().SetPosition({0, 0, z});  // far from the court and from each other
    return made;
  };
  const auto film = [&]() -> presentation::CharacterMatchmakingCinematicController& {
    auto& made = presentation::CharacterMatchmakingCinematicController::Create();
    made.GetTransform().SetParent(&stage->GetTransform());
    return made;
  };
  presentation::GameplayMatchmakingCinematicController both(bottom, top);
  both.SetupCharacterA(character("Maya", 400), {0.35f, 0.6f}, film());
  both.SetupCharacterB(character("Tarek", 440), {0.65f, 0.6f}, film());
  return ShownBy([both]() mutable { both.Play(); },
                 [stage, canvas] {
                   stage->Destroy();
                   canvas->GetObject().Destroy();
                 });
}

// A ball that has just missed the side line.
ViewController::Pointer MakeLineReview(const Services&) {
  constexpr float depth = 9, untilVerdict = 1.2f;
  const presentation::GameplayAssetsFactory assets;
  const core::Ref<presentation::OfficialReviewCameraView> card = &assets.CreateReviewCameraView();
  const core::Ref<Canvas> canvas = &Canvas::Create("LineReview", depth);
  const core::Ref<presentation::RefereeMessageView> umpire = &assets.CreateRefereeMessageView();
  umpire->GetTransform().SetParent(&canvas->GetTransform(), false);
  return ShownBy(
      [=] {
        if (auto* lines = core::Scene::FindFirst<presentation::CourtLinesVisual>())
          lines->SetOfficialReviewVisual();
        card->Show({.Alignment = {0.2f, -0.98f}, .Position = {assets::SinglesHalfWidth + 0.1f, -5}},
                   core::Vector3::Forward);
        umpire->StartRoutine(core::CallAfter(untilVerdict, [umpire] { umpire->PlayOutAnimation(); }));
      },
      [=] {
        card->GetObject().Destroy();
        canvas->GetObject().Destroy();
      });
}

constexpr ListedScreen kScreens[] = {
    {"LineReview", MakeLineReview},
    {"MatchmakingCinematic", MakeMatchmakingCinematic},
    {"TutorialGameplayIntroductionView", MakeIntroduction},
    {"ResultView",
     [](const Services&) -> ViewController::Pointer {
       using Player = presentation::ResultView::Player;
       return core::Make<presentation::ResultViewController>(
           true, Player{"Maya", ShownChampion::OfLook("Maya"), 5},
           Player{"Tarek", ShownChampion::OfLook("Tarek"), 3});
     }},
    {"SwipeCalibrationView",
     [](const Services& services) -> ViewController::Pointer {
       return presentation::CreateSwipeCalibrationViewController(services);
     }},
    {"PracticeEndView",
     [](const Services&) -> ViewController::Pointer {
       return core::Make<modes::PracticeEndViewController>(24, 31);
     }},
};

}  // namespace

constinit const ScreenFolder MatchScreens{"match", kScreens, true};

}  // namespace ui
