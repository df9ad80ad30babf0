/*
 * Puts emoji and speech bubbles on a canvas and checks when one may appear, where it stands and
 * where an expression goes once the match is over. The base fixture owns one handler with both
 * bubbles, and its tests read the outcome as a string naming the bubbles on show. Bubbles leave by
 * themselves as time passes, so a test that needs an empty screen waits for it. The panel tests
 * reuse the fixture's collection and factory but follow the opposite path, from taps to callbacks.
 */
#include "engine/core/engine_test.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "engine/ui/image.h"
#include "engine/ui/sprite.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "presentation/hud/expressions/bubble_position_calculator.h"
#include "presentation/hud/expressions/emoji_assets_collection.h"
#include "presentation/hud/expressions/emoji_assets_factory.h"
#include "presentation/hud/expressions/emoji_bubble.h"
#include "presentation/hud/expressions/expression_handler.h"
#include "presentation/hud/expressions/gameplay_emoji_panel_view_controller.h"
#include "presentation/hud/expressions/speech_bubble.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "ui/art/icons.h"
#include "ui/theme/colors.h"

namespace presentation {
namespace {

struct ExpressionsTest : core::EngineTest {
  ExpressionsTest() {
    ui::art::ProvideIcons();
    handler.SetParent(canvas.GetTransform());
    handler.SetPositionCalculator(std::make_shared<NullBubblePositionCalculator>());
  }
  // The emoji part keeps its trailing space even when alone: "emoji " is that bubble by itself,
  // "emoji speech" would be both, and an empty string is neither.
  std::string Shown() const {
    return std::string(t.Shown("EmojiBubble") ? "emoji " : "") + (t.Shown("SpeechBubble") ? "speech" : "");
  }
  ui::Driver t;
  ui::Canvas& canvas = ui::Canvas::Create("Screen");
  const std::shared_ptr<const EmojiAssetsCollection> collection = EmojiAssetsCollection::Standard();
  const std::shared_ptr<const EmojiAssetsFactory> factory = std::make_shared<EmojiAssetsFactory>(collection);
  // Members are initialised in the order they are declared, so the handler has to stay below the
  // collection and the factory it takes.
  ExpressionHandler handler{collection, factory, EmojiBubble::Create(), SpeechBubble::Create(), false};
};

TEST_F(ExpressionsTest, APlayerSaysOneThingAtATime) {
  handler.SetupEmojiBubble("emoji_smile");
  EXPECT_EQ(Shown(), "emoji ");
  handler.SetupSpeechBubble("bubble_thanks");
  EXPECT_EQ(Shown(), "speech");
  // An unknown id must leave the bubble on show alone, not replace it with an empty one.
  handler.SetupEmojiBubble("emoji_of_a_newer_version");
  handler.SetupSpeechBubble("bubble_of_a_newer_version");
  EXPECT_EQ(Shown(), "speech");
  t.Until([&] { return Shown().empty(); }, 4);

  handler.ChangeMuteStatus();
  handler.SetupEmojiBubble("emoji_smile");
  handler.SetupSpeechBubble("bubble_thanks");
  EXPECT_EQ(Shown(), "");
  // Giving up is announced even while ordinary expressions are muted.
  handler.SetupForfeitBubble(ui::Sprites::Find("flag"));
  EXPECT_EQ(Shown(), "emoji ");
}

TEST_F(ExpressionsTest, TheFlagForGivingUpStandsOutInItsBubble) {
  // Compares sprites by pointer and dereferences the search result at once, so it may be asked
  // just for a sprite that an image under the canvas holds.
  const auto color = [&](const std::shared_ptr<ui::Sprite>& sprite) {
    const auto images = canvas.GetObject().GetAllInChildren<ui::Image>();
    return (*std::ranges::find(images, sprite, &ui::Image::sprite))->color;
  };
  handler.SetupForfeitBubble(ui::Sprites::Find("flag"));
  EXPECT_EQ(color(ui::Sprites::Find("flag")), ui::theme::Navy);
  // The emoji uses the bubble the flag was in, and must not inherit its navy tint.
  handler.SetupEmojiBubble("emoji_smile");
  EXPECT_EQ(color(factory->GetEmojiSprite("emoji_smile")), core::Color::White);
}

TEST_F(ExpressionsTest, BubblesStandOverTheirCharacterInAWindowOfAnyShape) {
  auto& camera = core::SceneObject::Create("Camera").Add<render::Camera>();
  camera.orthographic = true;
  // The size is half the height of the view: 9.6 metres fill 960 pixels. With the camera 4.8 up,
  // the lower edge of the picture is at height 0.
  camera.orthographicSize = 4.8f;  // 100 pixels per metre
  camera.GetTransform().SetPosition({0, 4.8f, -10});
  core::Transform& character = core::SceneObject::Create("Character").GetTransform();
  character.SetPosition({-0.7f, 2, 0});

  GameplayPlayerBubblePositionCalculator player;
  player.Setup(camera, character, 3);
  VictoryBubblePositionCalculator victory;
  victory.Setup(camera, character, 3);
  // Places are in pixels. At a width of 540 the middle is 270 and the character stands 0.7 metres,
  // or 70 pixels, left of it, which gives 200. Its height of 2 metres gives 200 pixels, and the
  // calculator lifts the bubble by the other 102.5. The last number is in canvas units already, so
  // it isn't multiplied by units below.
  const struct {
    int width;
    core::Vector2 place;
    float middle;  // where the winner's bubble is while the character is off the screen
  } cases[] = {{540, {200, 302.5f}, 1000}, {1920, {890, 302.5f}, 1000}, {400, {130, 302.5f}, 1350}};
  for (const auto& [width, place, middle] : cases) {
    // Both calculators were set up before the loop, so they pass only if they take the screen's
    // size anew at each call.
    render::Screen::SetResolution(width, 960);  // as the player changes the window during a match
    const float units = ui::Canvas::ScreenSize().y / 960;
    character.SetPosition({-0.7f, 2, 0});
    const core::Vector2 own = player.CalculateBubblePosition();
    EXPECT_NEAR(own.x, place.x * units, 0.1) << width;
    EXPECT_NEAR(own.y, place.y * units, 0.1) << width;
    EXPECT_NEAR(player.CalculateBubbleScale(), 1.5, 0.001);
    EXPECT_NEAR(victory.CalculateBubblePosition().x, place.x * units, 0.1) << width;
    // 30 metres are 3000 pixels to the left, outside even the widest window. The next turn has to
    // bring the character back first.
    character.SetPosition({-30, 2, 0});
    EXPECT_NEAR(Distance(victory.CalculateBubblePosition(), core::Vector2{0, middle}), 0, 0.1) << width;
  }
}

// Expressions are shown over the match until the winner has celebrated, then on the screen after it.
TEST_F(ExpressionsTest, WhatIsSaidShowsWhereTheMatchStands) {
  struct Handler final : match::IMatchHandler {
    void OnApplicationPause(bool) override {}
    void Destroy() override {}
    bool VictoryAnimationCompleted() const override { return celebrated; }
    bool MatchEnded() const override { return ended; }
    void SetRewardHandler(std::shared_ptr<match::IMatchRewardHandler>) override {}
    void ShowEmojiOnMatchEnd(int32_t, const std::string& id) override { said = id; }
    void ShowSpeechOnMatchEnd(int32_t, const std::string& id) override { said = id; }
    bool ended, celebrated;
    std::string said;
  };
  struct Analytics final : match::IGameplayAnalytics {
    void BallStateOverrideEvent(int32_t, int32_t, int32_t, const std::string&) override {}
    void PlayerStateOverrideEvent(int32_t, int32_t, int32_t, const std::string&) override {}
    void ReportMoreThanTwoPlayersInMatch(int32_t) override {}
    void SetTimeScaleMonitoringResults(float, float, float) override {}
    void SendEmoji(std::string_view location, const std::string& id, int32_t own, int32_t other) override {
      sent = std::string(location) + " " + id + " " + std::to_string(own) + ":" + std::to_string(other);
    }
    std::string sent;
  };
  const auto analytics = std::make_shared<Analytics>();
  const auto match = std::make_shared<Handler>();
  const auto screen = core::Make<GameplayViewController>(analytics, nullptr);
  screen->SetMatchHandler(match);
  const auto place = std::make_shared<NullBubblePositionCalculator>();
  // The fixture owns the handler as a plain member, so this pointer gets a deleter that does
  // nothing; otherwise the handler would be destroyed twice.
  screen->TView().Expressions.Add(1, std::shared_ptr<ExpressionHandler>(&handler, [](auto*) {}),
                                  {place, place, place});
  // A finished celebration counts for nothing until the match has ended, hence "gameplay" in the
  // first case. In the last case no bubble appears and the id goes to the match handler instead.
  // That case must stay last, because said is never cleared between turns.
  for (const auto& [ended, celebrated, location] :
       {std::tuple(false, true, "gameplay"), {true, false, "victory"}, {true, true, "endScreen"}}) {
    match->ended = ended;
    match->celebrated = celebrated;
    screen->ShowEmoji(1, "emoji_smile", 3, 2);
    EXPECT_EQ(analytics->sent, std::string(location) + " emoji_smile 3:2");
    EXPECT_EQ(Shown(), ended && celebrated ? "" : "emoji ") << location;
    EXPECT_EQ(match->said, ended && celebrated ? "emoji_smile" : "");
    t.Until([&] { return Shown().empty(); }, 4);
  }
}

struct EmojiPanelTest : ExpressionsTest {
  EmojiPanelTest() {
    // Each id is followed by a space, so the string shows how many were sent and in which order.
    panel->Setup([this](const std::string& id) { sent += id + " "; }, [this] { ++muteChanges; }, false);
    panel->PresentImplementation();
    t.Step(0.5);
  }
  static constexpr const char* kChat = "GameplayEmojiPanelView/ChatButton";
  const std::shared_ptr<GameplayEmojiPanelViewController> panel =
      core::Make<GameplayEmojiPanelViewController>(collection, factory, GameplayEmojiPanelView::Create());
  std::string sent;
  int muteChanges = 0;
};

TEST_F(EmojiPanelTest, SendsWhatIsTappedAndCloses) {
  t.Click(kChat);
  t.Until([&] { return panel->TView().IsPanelActive(); });
  t.Click("Emojis/emoji_wow");
  // Sending closes the panel, so it must be gone before the chat button is tapped to open it
  // again.
  t.Until([&] { return !t.Shown("Emojis"); });
  t.Click(kChat);
  t.Until([&] { return panel->TView().IsPanelActive(); });
  t.Click("SpeechBubbles/bubble_thanks");
  EXPECT_EQ(sent, "emoji_wow bubble_thanks ");
}

TEST_F(EmojiPanelTest, SendsNothingWhileTheChatIsOff) {
  t.Click(kChat);
  t.Until([&] { return panel->TView().IsPanelActive(); });
  t.Click("GameplayEmojiPanelView/MuteToggle");
  // With the chat off, a tap neither sends nor closes the panel. The toggle reports its change
  // once.
  t.Click("Emojis/emoji_wow");
  EXPECT_EQ(std::pair(sent, muteChanges), std::pair(std::string(), 1));
  EXPECT_TRUE(panel->TView().IsPanelActive());
}

}  // namespace
}  // namespace presentation
