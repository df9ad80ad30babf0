#include "app/client/replay_player.h"

#include <gtest/gtest.h>

#include "app/client/watched_replay.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/driver.h"
#include "foundation/client/gamepad_cursor.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/net_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/netcode/messages/end_match_player_result.h"
#include "presentation/aim/net_visual.h"
#include "ui/art/icons.h"
#include "ui/screens/endmatch/ended_match.h"
#include "ui/screens/match/end_match_screen.h"

namespace app {
namespace {

using G = match::GameMatcher;
using metagame::PostReplayScreen;

struct ReplayPlayerTest : ::testing::Test {
  struct Analytics final : match::IReplayAnalytics {
    void ReplayEnded(int32_t wrongRallies, bool hasFinished, const std::string&,
                     const std::string&) override {
      ends += std::to_string(wrongRallies) + (hasFinished ? " finished " : " left ");
    }
    void StartMarker(const std::string& marker) override { markers += "start " + marker + ", "; }
    void StopMarker(const std::string& marker) override { markers += "stop " + marker + ", "; }
    std::string ends, markers;
  };

  ReplayPlayerTest() {
    core::Frame::Reset();
    input::Input::Reset();
    ui::art::ProvideIcons();
    render::Screen::SetResolution(540, 1170);
    input::Input::Start();
    input::Input::ReportScreen({540, 1170}, 221);
  }
  ~ReplayPlayerTest() override {
    player.reset();
    core::Frame::Reset();
  }

  static std::shared_ptr<const match::Replay> Record(
      const std::function<void(const match::ServerMatch&)>& playBeginning = nullptr) {
    auto replay = std::make_shared<match::Replay>(match::testing::RecordBotMatch(1, playBeginning));
    replay->MatchData.TourId = "Tour1";
    replay->MatchData.P1.PlayerId = "ann";
    replay->MatchData.P2.PlayerId = "bob";
    replay->MatchData.P1.Name = "Maya";
    replay->MatchData.P2.Name = "Tarek";
    return replay;
  }
  const match::GameEntity& Shown() const {  // the player whom the camera follows
    return player->Watched()->Contexts()->game.GetGroup(G::AllOf(G::Player, G::CameraAnchor)).Single();
  }

  const std::shared_ptr<Analytics> analytics = std::make_shared<Analytics>();
  std::shared_ptr<ReplayPlayer> player =
      core::Make<ReplayPlayer>(ReplayPlayer::Dependencies{.Analytics = analytics});
};

TEST_F(ReplayPlayerTest, ShowsItsOwnersSideAndTheOther) {
  const logging::Capture log(logging::Level::Error);
  ui::Driver t;
  player->Play(Record(), "bob", PostReplayScreen::MainMenu);
  t.Until([&] { return t.Shown("ReplayControlsView") && !t.Shown("LoadingView"); });
  t.Step(3);
  EXPECT_EQ(Shown().player().Id, 2);
  EXPECT_EQ(t.Read("HomeCamera"), "Tarek");
  EXPECT_FALSE(foundation::GamepadCursor::Suppressed);  // a gamepad reaches the buttons

  t.Click("OpponentCamera");
  t.Step(0.1);
  EXPECT_EQ(Shown().player().Id, 1);

  t.Click("Pause");
  const int32_t paused = Shown().clock().Tick;
  t.Click("HomeCamera");
  t.Step(1);
  EXPECT_EQ(Shown().clock().Tick, paused);
  EXPECT_EQ(Shown().player().Id, 1);
  EXPECT_TRUE(t.Shown("ReplayMessage"));
  t.Click("Resume");
  t.Step(1);
  EXPECT_GT(Shown().clock().Tick, paused);
  EXPECT_EQ(log.Lines(), std::vector<std::string>());
}

TEST_F(ReplayPlayerTest, EndsWithTheResultAndGoesWhereItShould) {
  ui::Driver t;
  std::optional<PostReplayScreen> next;
  const core::Connection left = player->Left.Add([&](PostReplayScreen screen) { next = screen; });
  player->Play(Record(), "ann", PostReplayScreen::Social);
  t.Until([&] { return t.Shown("ReplayControlsView") && !t.Shown("LoadingView"); });
  const auto end = [&] {  // the end of the court from which the camera looks
    const auto nets = player->Watched()->Contexts()->game.GetGroup(G::NetVisual);
    return std::lround(nets.Single().netVisual().Visual->GetTransform().Forward().z);
  };
  const long own = end();
  t.Click("OpponentCamera");
  t.Until([&] { return end() == -own; });
  t.Until([&] { return player->Watched()->HasEnded(); }, 300);
  EXPECT_EQ(analytics->markers, "start Tour1, stop Tour1, ");
  t.Until([&] { return t.Shown("ResultView"); }, 10);
  EXPECT_EQ(end(), own);
  t.Step(1);
  t.Click("ResultView/PlayAgain");
  EXPECT_EQ(analytics->ends, "0 finished ");
  t.Until([&] { return t.Shown("ReplayControlsView") && !t.Shown("LoadingView"); });
  t.Step(1);
  t.Click("ReplayControlsView/Back");
  EXPECT_EQ(analytics->ends, "0 finished 0 left ");
  EXPECT_EQ(next, PostReplayScreen::Social);
  EXPECT_EQ(player->Watched(), nullptr);
  EXPECT_EQ(analytics->markers, "start Tour1, stop Tour1, start Tour1, stop Tour1, ");
}

// The end screen compares both players. In a team cup, they wear their teams' outfits.
TEST_F(ReplayPlayerTest, TellsTheEndScreenWhatThePlayersHadAndUsed) {
  struct EndScreen final : ui::IEndMatchScreen {
    void SetupActions(std::function<void()>, std::function<void()>) override {}
    void SetupResults(const core::OrderedMap<std::string, match::EndMatchPlayerResult>& byId) override {
      results = byId;
    }
    void ShowTapToContinue() override {}
    bool VictoryAnimationCompleted() const override { return true; }
    void ShowEmoji(int32_t, const std::string&) override {}
    void ShowSpeech(int32_t, const std::string&) override {}
    void Show(const ui::Services&, std::shared_ptr<presentation::GameplayViewController>) override {}
    core::OrderedMap<std::string, match::EndMatchPlayerResult> results;
  };
  const auto end = std::make_shared<EndScreen>();
  std::string outfit, opponentsOutfit;
  player = core::Make<ReplayPlayer>(
      ReplayPlayer::Dependencies{.CreateEndScreen = [&, end](const ui::EndedMatch& match) {
        outfit = match.Player.EquippedSkin;
        opponentsOutfit = match.Opponent.EquippedSkin;
        return end;
      }});
  const auto replay = std::make_shared<match::Replay>(*Record([](const match::ServerMatch& match) {
    for (match::GameEntity& holder : match.Contexts().game.GetEntitiesWithBoosters(2))
      holder.boosters().EquippedBoosters = {{"drink", 3, 2}};
  }));
  replay->MatchData.P2.Trophies = 120;
  replay->MatchData.TourId = "TournamentHardTeamCup";
  for (match::PlayerGameplayProfile* profile : {&replay->MatchData.P1, &replay->MatchData.P2})
    for (const char* card : {"33cdfa58-11a7-472b-a409-c3ce53375b81", "53172691-7421-4652-81ea-b91be4bd8fe5",
                             "37f7510d-42fc-473c-b90d-60f4cf59480b", "291dfd81-73e7-4a1a-964a-3c664fb196da",
                             "ced469b0-0361-4a11-8bf7-8dda88d436f6", "531a64c0-1890-4063-bdbb-2782d5f40271",
                             "62a070aa-ec70-417b-a97c-9a024ce2d09b", "1d15278b-5da0-4a3c-b7a2-9cf44a65af43"})
      profile->EquippedItems.push_back({card, 0});
  player->Play(replay, "ann", PostReplayScreen::MainMenu);
  ui::Driver().Until([&] { return !end->results.empty(); }, 300);
  const match::EndMatchPlayerResult& opponent = end->results.at("bob");
  EXPECT_EQ(opponent.Trophies, 120);
  ASSERT_EQ(opponent.Boosters.size(), 1);
  EXPECT_EQ(opponent.Boosters[0].AmountConsumed, 2);
  EXPECT_EQ(outfit, "7c1f6a10-52c8-4e0f-9b7d-0a6f3f1e2b01");
  EXPECT_EQ(opponentsOutfit, "7c1f6a10-52c8-4e0f-9b7d-0a6f3f1e2b02");
}

TEST_F(ReplayPlayerTest, SaysWhenAReplayCannotBeShown) {
  const logging::Capture log(logging::Level::Error);
  ui::Driver t;
  const auto cache = std::make_shared<match::ReplayCache>();
  const auto replay = std::make_shared<match::Replay>(*Record());
  replay->MatchData.P1.EquippedItems = {{"an item of tomorrow", 1}};
  cache->UpdateCache("url", replay);
  player = core::Make<ReplayPlayer>(ReplayPlayer::Dependencies{.Cache = cache});
  bool hasFailed = false;
  player->PlayReplay(
      "url", "ann", [&] { hasFailed = true; }, PostReplayScreen::MainMenu);
  EXPECT_TRUE(hasFailed);
  t.Until([&] { return t.Shown("ReplayError"); });
  EXPECT_FALSE(t.Shown("LoadingView"));
  EXPECT_EQ(player->Watched(), nullptr);
}

TEST_F(ReplayPlayerTest, LeavesAReplayWhoseMatchFails) {
  const logging::Capture log(logging::Level::Error);
  ui::Driver t;
  bool hasLeft = false;
  const core::Connection left = player->Left.Add([&](PostReplayScreen) { hasLeft = true; });
  const auto replay = std::make_shared<match::Replay>(*Record());
  replay->MatchData.P2.Id = replay->MatchData.P1.Id;
  player->Play(replay, "ann", PostReplayScreen::MainMenu);
  t.Until([&] { return t.Shown("ReplayMessage"); });
  EXPECT_TRUE(hasLeft);
  EXPECT_EQ(player->Watched(), nullptr);
  t.Until([&] { return !t.Shown("LoadingView"); });
}

}  // namespace
}  // namespace app
