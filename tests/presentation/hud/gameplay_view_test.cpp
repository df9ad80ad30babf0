/*
 * Plays the scores, messages and reviews of a match on one gameplay view and checks what can be
 * seen at chosen moments. Most tests hand the view a new score, let time pass with the driver and
 * then look up objects by their path. A score change takes the screen for a while, and the banner
 * and the score band wait for it, so the lengths of the steps are part of what is tested. Later
 * tests add a camera, players or a small world to check that words stay in the picture and off the
 * players.
 */
#include "presentation/hud/gameplay_view.h"

#include "assets/bundles/shipped_bundles.h"
#include "assets/characters/look.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/scene_object.h"
#include "engine/input/gamepad.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/image.h"
#include "engine/ui/pointers.h"
#include "engine/ui/text.h"
#include "match/model/components/follow_player_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/player_booster.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/camera/official_review_camera.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/hud/follow_player_visual_system.h"
#include "presentation/hud/messages/referee_message_view.h"
#include "presentation/hud/messages/stroke_type_indicator_view.h"
#include "presentation/hud/scores/equipment_view.h"
#include "presentation/hud/scores/score_change_view.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

struct GameplayViewTest : core::EngineTest {
  // Starts from a side's speaker, goes up to its parent and takes the first text found there, so
  // the score has to come before other texts under that parent.
  std::string Score(const ui::RectTransform& speaker) const {
    return speaker.Parent()->GetObject().GetInChildren<ui::Text>()->GetText();
  }
  ui::Driver t;
  GameplayView& view = GameplayView::Create();
};

TEST_F(GameplayViewTest, APointIsShownOnceThoughToldInEveryStep) {
  view.Setup({.Name = "Ann"}, {.Name = "Bo"}, 1.2f);
  const auto& change = view.ScoreChangeView();
  view.ScoresView().ShowMatchPointMessage(true);
  // The same score is told 24 times over 1.2 seconds. The display has to end within 2.5 seconds of
  // the first call; if each repeat started it anew, it would have run for just 1.35 seconds by
  // then. The match point banner was asked for earlier but has to wait until the display is gone.
  for (int step = 0; step < 24; ++step) {
    view.SetupHomeScore("6", "0");
    t.Step(0.05);
  }
  EXPECT_EQ(Score(change.PlayerRectTransform()), "6");
  EXPECT_FALSE(t.Shown("GameplayScoresView/banner"));
  t.Step(1.3);
  EXPECT_FALSE(t.Shown("GameplayScoreChangeView"));
  t.Step(0.2);
  EXPECT_TRUE(t.Shown("GameplayScoresView/banner"));

  // The player's score comes first here too, although it is the opponent who has scored, so "1"
  // belongs to the opponent.
  view.SetupOpponentScore("6", "1");
  t.Step(1.2);
  EXPECT_EQ(Score(change.OpponentRectTransform()), "1");
}

TEST_F(GameplayViewTest, EachAnnouncementFadesIn) {
  view.Setup({.Name = "Ann"}, {.Name = "Bo"}, 1);
  for (int announcement = 0; announcement < 2; ++announcement) {
    view.ScoresView().ShowDeuceMessage();
    // The second score differs from the first, so that it counts as a new change and not as a
    // repeat.
    view.SetupHomeScore("5", std::to_string(announcement));
    t.Until([&] { return t.Shown("GameplayScoresView/banner"); }, 5);
    // Caught as soon as it is visible, the banner must still be faint. In the second round this
    // fails if the alpha of the first announcement was left as it was.
    EXPECT_LT(t.Get<ui::Group>("GameplayScoresView/banner").alpha, 0.2f);
    t.Step(3);
  }
}

TEST_F(GameplayViewTest, TheBandKeepsTheOldScoreUntilTheNewOneIsRevealed) {
  view.Setup({.Name = "Ann"}, {.Name = "Bo"}, 1);
  // Looks through all texts of the player's panel, which include more than the score, so the
  // strings asked for must not occur elsewhere in it.
  const auto stands = [&](const char* score) {
    return std::ranges::any_of(t.Find("GameplayScoresView/player").GetObject().GetAllInChildren<ui::Text>(),
                               [&](const auto& text) { return text->GetText() == score; });
  };
  view.SetupHomeScore("6", "5");
  // Arrives while the change is being displayed and is held back: after 0.3 seconds the band still
  // reads "0", after 0.5 it reads "AD". Once the display is over, a score is written at once, as
  // the last call shows.
  view.SetupScore("AD", "5");
  t.Step(0.3);
  EXPECT_TRUE(stands("0"));
  t.Step(0.2);
  EXPECT_TRUE(stands("AD"));
  t.Step(3);
  view.SetupScore("5", "5");
  EXPECT_TRUE(stands("5"));
}

TEST_F(GameplayViewTest, TheSidesCanExchangeTheirColours) {
  GameplayScoresView& scores = view.ScoresView();
  const auto colorOf = [&](const char* panel, float place) {
    const core::SceneObject& object = scores.GetTransform().Find(panel)->GetObject();
    // Inactive images are included, so the colour can be read whether or not the panel is visible.
    return object.GetInChildren<ui::Image>(core::Including::Inactive)->surface.fill.At(place);
  };
  const auto colors = [&] {
    // The banner takes its colour when a message is shown, so the message is asked for again
    // before each reading.
    scores.ShowMatchPointMessage(true);
    return std::vector{colorOf("player/plate", 1), colorOf("opponent/plate", 1), colorOf("banner", 0.5f)};
  };
  const auto usual = colors();
  EXPECT_EQ(usual[0], usual[2]);
  scores.SwapPlayersColors(true);
  // The plates trade colours and the banner follows the player, so it now has what used to be the
  // opponent's colour.
  EXPECT_EQ(colors(), (std::vector{usual[1], usual[0], usual[1]}));
  scores.SwapPlayersColors(false);
  EXPECT_EQ(colors(), usual);

  scores.HideTrophies();
  EXPECT_FALSE(t.Shown("GameplayScoresView/player/trophies"));
  scores.ShowTrophies();
  EXPECT_TRUE(t.Shown("GameplayScoresView/player/trophies"));
}

TEST_F(GameplayViewTest, AScoreShowsEachCharacterInItsColours) {
  ShownChampion legend = ShownChampion::OfLook("Tarek");
  // Set by hand after the look is made, so that one side is a legend and the other isn't.
  legend.IsLegendary = true;
  view.Setup({.Name = "Ann", .Champion = ShownChampion::OfLook("Maya")}, {.Name = "Bo", .Champion = legend},
             1);
  const auto& change = view.ScoreChangeView();
  view.SetupHomeScore("1", "0");
  t.Step(0.5);
  const auto shows = [](const ui::RectTransform& speaker, const char* paint) {
    return std::ranges::any_of(
        speaker.Parent()->GetObject().GetAllInChildren<ui::Image>(),
        [&](const auto& image) { return image->surface.fill.At(0) == assets::PaintNamed(paint).lit; });
  };
  EXPECT_TRUE(shows(change.PlayerRectTransform(), "coral"));
  EXPECT_TRUE(shows(change.OpponentRectTransform(), "gold"));
  // Both sides have this background and it is switched on for a legend alone, so its own active
  // flag is tested, not whether it exists.
  const auto hasLight = [](const ui::RectTransform& speaker) {
    return speaker.Parent()->Find("legendBackground")->GetObject().IsActiveSelf();
  };
  EXPECT_FALSE(hasLight(change.PlayerRectTransform()));
  EXPECT_TRUE(hasLight(change.OpponentRectTransform()));
}

TEST_F(GameplayViewTest, NoMissingClubIsMentionedForPlayersWhoCantHaveOne) {
  GameplayScoreChangeView& change = view.ScoreChangeView();
  // No value and an empty club are different things here: after this call one side has a "Club"
  // object and the other has none at all.
  change.SetupClubInfo(std::nullopt, match::ClubNameAndBadge());
  const auto hasClub = [](const ui::RectTransform& speaker) {
    return speaker.Parent()->Find("Club") != nullptr;
  };
  EXPECT_TRUE(hasClub(change.PlayerRectTransform()));
  EXPECT_FALSE(hasClub(change.OpponentRectTransform()));
}

TEST_F(GameplayViewTest, TheMatchIsBlurredBehindAScoreAndAGoalIsCheered) {
  auto& camera = core::SceneObject::Create("Camera").Add<render::Camera>();
  view.Setup({.Name = "Ann"}, {.Name = "Bo"}, 1);
  view.ScoreChangeView().SetGameplayCamera(camera);
  // Both rounds tell the same score and differ in the goal flag alone, so the flag must be what
  // brings the goal banner. Afterwards the blur has to be disabled, not merely transparent.
  for (const bool isGoal : {false, true}) {
    view.SetupOpponentScore("1", "2", isGoal);
    t.Step(0.5);
    EXPECT_GT(camera.post.tiltShift.opacity, 0.9f);
    EXPECT_EQ(t.Shown("FootballGoalBannerView"), isGoal);
    t.Step(3);
    EXPECT_FALSE(camera.post.tiltShift.enabled);
    EXPECT_FALSE(t.Shown("FootballGoalBannerView"));
  }
}

TEST_F(GameplayViewTest, WhatPlayersBroughtIsNamedUntilTheFirstServe) {
  const GameplayScoresView& scores = view.ScoresView();
  const assets::ItemAssetsFactory items(assets::LoadShippedBundles());
  const metagame::MetagameConfigCollection configs = metagame::MetagameConfigCollection::Offline();
  using Boosters = metagame::MetagameBoostersConfig;
  const std::string drink(Boosters::kEnergyDrinkBoosterId), other(Boosters::kDoubleSPBoosterId);
  const auto look = [&](std::vector<match::PlayerBooster> boosters) {
    return EquipmentLook::OfEnergyDrink(boosters, *configs.BoostersConfig, items);
  };
  // The amount is what was brought less what is used up: 2 - 2 = 0 here and 3 - 1 = 2 below. The
  // other booster has one left, which would make it 1 and 3 if it were counted.
  EXPECT_EQ(look({{drink, 2, 2}, {other, 1, 0}}).Amount, 0);
  const EquipmentLook drinks = look({{drink, 3, 1}, {other, 1, 0}});
  EXPECT_EQ(drinks.Amount, 2);
  EXPECT_EQ(drinks.Light, core::Color::ParseHex("7FDB4B"));
  scores.EquipmentOf(false).Add(drinks);
  view.ScoresView().PlayEnterAnimation();
  t.Step(1);
  EXPECT_TRUE(t.Shown("equipment/energy_drink"));
  // The name goes away but the drink itself stays among the skills.
  view.ScoresView().HideEquipmentNames();
  t.Step(0.5);
  EXPECT_FALSE(t.Shown("equipment/energy_drink"));
  EXPECT_TRUE(t.Shown("skills/energy_drink"));
}

TEST_F(GameplayViewTest, LineupsAreComparedWhileTheOpponentsNameIsHeld) {
  view.Setup({.Name = "Ann"}, {.Name = "Bo"}, 1.2f);
  std::vector<float> held;
  view.ScoresView().SetupOpponentStatsOnHold({}, {}, 1, [&](float seconds) { held.push_back(seconds); });
  t.Step(0.1);
  const core::Vector3 place = t.Find("opponent/name").Position();
  // Touches are reported in pixels while positions are in canvas units, so the place of the name
  // has to be converted first. A step follows each report to let the view react to it.
  const core::Vector2 name = ui::Pointers::ToPixels({place.x, place.y});
  input::Input::ReportTouch(1, input::TouchPhase::Began, name);
  t.Step(0.1);
  EXPECT_TRUE(t.Shown("PanelCompareStatsView"));
  input::Input::ReportTouch(1, input::TouchPhase::Ended, name);
  t.Step(0.1);
  EXPECT_FALSE(t.Shown("PanelCompareStatsView"));
  EXPECT_EQ(held.size(), 1u);

  input::Gamepad::ReportConnected(true);
  input::Gamepad::ReportButton(input::GamepadButton::North, true);
  t.Step(0.1);
  EXPECT_TRUE(t.Shown("PanelCompareStatsView"));
  // No release of the button is ever reported, so losing the gamepad must end the hold by itself.
  input::Gamepad::ReportConnected(false);  // unplugged while the button is held
  t.Step(0.1);
  EXPECT_FALSE(t.Shown("PanelCompareStatsView"));
}

TEST_F(GameplayViewTest, TextsOfAPlayerAtTheEdgeStayReadable) {
  testing::PresentationWorld world{{"FollowPlayerVisualSystem"}};
  GameplayCamera& camera = world.assets.CreateCamera();
  world.AddShownPlayer(1, {3, 0, 5});  // far outside the picture, on the right
  match::GameEntity& entity = world.contexts.game.CreateEntity();
  entity.AddGameplayCamera(false, &camera, {}, {}, match::CameraMode::RallyCamera);
  ui::RectTransform& canvas = view.Canvas().GetRect();
  ui::RectTransform& label = ui::RectTransform::Create("Label", &canvas);
  // The label is tied to the player through the id 1, which is the one given to the shown player
  // above.
  world.contexts.game.CreateEntity().AddFollowPlayer(1, {-50, 350, 0}, &label.GetObject(), &canvas, false);
  world.Step();
  // The label must stay on the player's side of the middle and keep at least 100 units from the
  // right edge, though the player is beyond it.
  EXPECT_GT(label.LocalPosition().x, 100);
  EXPECT_LT(label.LocalPosition().x, canvas.Size().x / 2 - 100);
}

TEST_F(GameplayViewTest, WordsHideNoPlayer) {
  auto& camera = core::SceneObject::Create("Camera").Add<render::Camera>();
  camera.GetObject().tag = "MainCamera";
  camera.fieldOfView = 50;
  camera.GetTransform().SetPosition({0, 9.3f, -23.3f});
  camera.GetTransform().SetRotation(core::Quaternion::Euler(21.7f, 0, 0));
  const std::array players{&CharacterGameplayVisual::Create({}, 1, nullptr),
                           &CharacterGameplayVisual::Create({}, 2, nullptr)};
  players[1]->GetTransform().SetPosition({0, 0, 12});

  const GameplayAssetsFactory assets;
  RefereeMessageView& umpire = assets.CreateRefereeMessageView();
  umpire.GetTransform().SetParent(&view.GetTransform(), false);
  StrokeTypeIndicatorView& outcome = assets.CreateStrokeTypeIndicatorView();
  outcome.GetTransform().SetParent(&view.Canvas().GetRect(), false);
  // Turns a point of the world into canvas coordinates with the function of the follow system, so
  // joints and words can be compared directly.
  const auto seen = [&](core::Vector3 point) {
    return FollowPlayerVisualSystem::GetScreenPosition(view.Canvas().GetRect(), camera, point);
  };
  // Builds the rectangle the text really covers, from its laid out size and scale, and asks
  // whether a head or hand of either player lies in it. On the way it also expects the words to
  // fit into the width of the screen: the distance from the middle plus half the width may not
  // exceed half the screen.
  const auto hides = [&](const char* name) {
    const ui::RectTransform& words = t.Find(name);
    const core::Vector2 middle{words.Position().x, words.Position().y};
    const core::Vector2 half =
        words.GetObject().GetInChildren<ui::Text>()->Layout().Size() * words.LocalScale().x / 2;
    const core::Rect place = core::Rect::MinMax(middle - half, middle + half);
    EXPECT_LE(std::abs(middle.x) + half.x, ui::Canvas::ScreenSize().x / 2);
    return std::ranges::any_of(players, [&](const auto* player) {
      return std::ranges::any_of(
          std::array{&player->HeadJoint(), &player->RightHandJoint(), &player->LeftHandJoint()},
          [&](const core::Transform* joint) {
            const core::Vector3 point = seen(joint->Position());
            return place.Contains({point.x, point.y});
          });
    });
  };
  for (const core::Vector3 stand : {core::Vector3{-4, 0, -12}, {0, 0, -12}, {4, 0, -13}, {1, 0, -3}}) {
    SCOPED_TRACE(ToString(stand));
    players[0]->GetTransform().SetPosition(stand);
    // The ball lands at the near player's feet, a little beside them, and at the far player's
    // feet.
    for (const core::Vector3 bounce : {stand, stand + core::Vector3{0.5f, 0, 0.5f}, {0, 0, 12}}) {
      umpire.PointAt(bounce);
      umpire.PlayOutAnimation();
      t.Step(0.5);
      EXPECT_FALSE(hides("RefereeMessage")) << ToString(bounce);
    }
    // The outcome has the same offset from its player as the label in the test above.
    outcome.GetTransform().SetLocalPosition(seen(stand) + core::Vector3{-50, 350, 0});
    outcome.PlayBlockedAnimation();
    t.Step(0.5);
    EXPECT_FALSE(hides("StrokeTypeMessage"));
  }
}

TEST_F(GameplayViewTest, AReviewsVerdictIsAStampAcrossItsCardsLowerEdge) {
  const GameplayAssetsFactory assets;
  RefereeMessageView& umpire = assets.CreateRefereeMessageView();
  umpire.GetTransform().SetParent(&view.GetTransform(), false);
  OfficialReviewCameraView& review = assets.CreateReviewCameraView();
  review.Show({}, core::Vector3::Forward);
  umpire.PointAt({4, 0, 10});
  umpire.PlayOutAnimation();
  t.Step(0.3);
  EXPECT_FALSE(t.Shown("RefereeMessage"));
  const ui::RectTransform& stamp = t.Find("VerdictStamp");
  const float half = stamp.GetObject().GetInChildren<ui::Image>()->GetRect().Size().y / 2;
  // The card is centred on 0. With a size of 400, say, its lower edge would be at -200 and the
  // limit at -100: the top of the stamp has to lie between them, so that it overlaps the card
  // without covering more than its lowest quarter.
  constexpr float edge = -OfficialReviewCameraView::Size / 2, deciding = edge / 2;
  EXPECT_GT(stamp.Position().y + half, edge);
  EXPECT_LT(stamp.Position().y + half, deciding);

  review.Hide();  // the word stays long enough to be read
  t.Step(0.7);
  EXPECT_TRUE(t.Shown("VerdictStamp"));
  t.Step(0.7);
  EXPECT_FALSE(t.Shown("VerdictStamp"));
  // With the review gone, the same call brings the ordinary message again and no stamp.
  umpire.PlayOutAnimation();
  t.Step(0.3);
  EXPECT_TRUE(t.Shown("RefereeMessage"));
  EXPECT_FALSE(t.Shown("VerdictStamp"));
}

}  // namespace
}  // namespace presentation
