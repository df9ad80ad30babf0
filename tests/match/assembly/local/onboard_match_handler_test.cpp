#include "match/assembly/local/onboard_match_handler.h"

#include <gtest/gtest.h>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/assembly/local/local_match_results.h"

namespace match {
namespace {

struct Screens final : IMatchScreen, IEndMatchController, IMatchNavigation, IMatchRewardHandler {
  void PresentLoading(std::string_view) override {}
  void DismissLoading(std::string_view requester) override { log += "-" + std::string(requester) + " "; }
  void PresentConnectionError(std::string_view, std::function<void()>) override {}
  void PresentDisconnectedError(std::string_view, std::function<void()>) override {}
  void OnMatchEnded() override { log += "ended "; }
  void PresentEndMatch() override { log += "end-screen "; }
  void SetupActions(std::function<void()>, std::function<void()>) override {}
  void SetupResults(const core::OrderedMap<std::string, EndMatchPlayerResult>&) override {
    log += "results ";
  }
  void ShowTapToContinue() override { log += "tap "; }
  bool VictoryAnimationCompleted() const override { return true; }
  void ShowEmoji(int32_t, const std::string&) override {}
  void ShowSpeech(int32_t, const std::string&) override {}
  void ExitMatch() override {}
  void Leave() override {}
  void Cancel() override { log += "cancelled "; }
  void RequestPresentMatchWarning(std::string_view) override {}
  void HandleReward(const MatchEndedMessage& message) override {
    log += "reward:" + std::to_string(message.Result.at("ann").SoftCurrencyDelta) + " ";
  }
  std::string log;
};

// Returns what the player sees after winning the match, if the tutorial answers with this reward.
std::string Play(std::optional<LocalMatchReward> reward) {
  core::Frame::Reset();
  static const auto content = LocalMatchContent::Load("content");
  static const MatchFactory factory{ClientMatchContent(content.Server)};
  LocalMatchOptions options;
  options.Player.PlayerId = "ann";
  options.Report = OnboardMatchResults(0, [&](const auto& answered) {
    if (reward) answered(reward);
  });
  const auto match = CreateOnboardLocalMatch(content, std::move(options),
                                             OnboardLocalServerMatchConfiguration::GetFullMatchConfig("ann"));
  const auto screens = std::make_shared<Screens>();
  std::shared_ptr<OnboardMatchHandler> handler;
  match->Connect([&](const MatchData& data) {
    handler = core::Make<OnboardMatchHandler>(
        factory.CreateClientMatch(match->ClientSettings(data)),
        MatchHandler::Dependencies{
            .Screen = screens, .EndMatch = screens, .Navigation = screens, .Rewards = screens});
  });
  core::Frame::Step(1.0 / 60, 30);
  MatchEnd end;
  end.Teams = {{{Team::A, 5, {}}, {Team::B, 1, {}}}};
  match->Server()->SendMatchEnd(end);
  core::Frame::Step(1.0 / 60, 10);
  handler->Destroy();
  handler->Destroy();
  handler.reset();
  core::Frame::Reset();
  return screens->log;
}

TEST(OnboardMatchHandler, ShowsTheResultOrLeavesTheCourtWithoutOne) {
  const logging::Capture log;
  EXPECT_EQ(Play(LocalMatchReward{0, 300, {}}), "-loading results tap ended end-screen reward:300 ");
  EXPECT_EQ(Play(std::nullopt), "-loading cancelled ");
}

}  // namespace
}  // namespace match
