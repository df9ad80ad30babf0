/*
 * Builds the callbacks that turn a finished match into the message about its end. They share
 * ResultOf, which credits the reward to the winner, and differ in where the reward comes from: a
 * constant, nothing at all, or the answer to a finished tutorial step.
 */
#include "match/assembly/local/local_match_results.h"

#include "engine/core/completion.h"
#include "engine/core/fields.h"
#include "match/assembly/server/played_result.h"

// ReadTutorialReward reads these keys from the answer's reward object.
FIELDS(match::LocalMatchReward::Bag, {"position", &R::Position}, {"subType", &R::SubType})
FIELDS(match::LocalMatchReward, {"trophies", &R::Trophies}, {"softCurrency", &R::SoftCurrency},
       {"chest", &R::Chest})

namespace match {

namespace {

const LocalMatchReward kOfflineReward{5, 500, {}};

MatchEndedMessage ResultOf(const MatchData& match, const MatchResult& result, int64_t softCurrency,
                           const LocalMatchReward& reward) {
  std::vector<EndMatchPlayerResult> players;
  for (const PlayerGameplayProfile* profile : match.Profiles()) {
    EndMatchPlayerResult& player = players.emplace_back(PlayedResultOf(*profile, result));
    player.TourId = match.TourId;
    if (profile->Id == result.Winner.Id) {
      player.TrophiesDelta = reward.Trophies;
      player.SoftCurrencyDelta = reward.SoftCurrency;
      if (reward.Chest) {
        player.Prize.BagSlot = reward.Chest->Position;
        player.Prize.BagType = reward.Chest->SubType;
        player.Prize.TourId = match.TourId;
      }
    }
    // With 40 trophies and 1000 of soft currency, an offline win gives 40 + 5 = 45 and 1000 + 500
    // = 1500. The balance passed in is the player's, so a bot starts from 0.
    player.Trophies = profile->Trophies + player.TrophiesDelta;
    player.SoftCurrency = (profile->IsBot() ? 0 : softCurrency) + player.SoftCurrencyDelta;
    player.HardCurrency = profile->HardCurrency;
    player.Mu = profile->Mu;  // local matches don't change ratings
    player.Sigma = profile->Sigma;
    player.Forfeited = std::ranges::find(result.ForfeiterIds, profile->PlayerId) != result.ForfeiterIds.end();
  }
  return MatchEndedMessage(std::move(players));
}

}  // namespace

LocalMatchReport OfflineMatchResults(int64_t softCurrency) {
  return [softCurrency](const MatchData& match, const MatchResult& result, const auto& answered) {
    answered(ResultOf(match, result, softCurrency, kOfflineReward));
  };
}

LocalMatchReport UnrewardedMatchResults(
    std::function<void(const MatchData& match, const MatchResult& result)> ended) {
  return [=](const MatchData& match, const MatchResult& result, const auto& answered) {
    // This must not be null: calling an empty std::function throws, and then nothing would be
    // answered.
    ended(match, result);
    answered(ResultOf(match, result, 0, {}));
  };
}

LocalMatchReport OnboardMatchResults(int64_t softCurrency, FinishTutorialStep finishStep) {
  return [=](const MatchData& match, const MatchResult& result, const auto& answered) {
    // A win by the bot finishes no step, and the reward goes to the bot's entry.
    if (result.Winner.IsBot()) return answered(ResultOf(match, result, softCurrency, kOfflineReward));
    const auto message = std::make_shared<std::optional<MatchEndedMessage>>();
    const core::Completion done([=] { answered(*message); });
    finishStep([=](const std::optional<LocalMatchReward>& reward) {
      // This is stored before Finish, since the answer is whatever the message holds. Without a
      // reward it stays empty, and nullopt cancels the match.
      if (reward) *message = ResultOf(match, result, softCurrency, *reward);
      done.Finish();
    });
  };
}

LocalMatchReward ReadTutorialReward(const json::Value& answer) {
  const json::Value& reward = answer["reward"];
  // Without a reward object the result is a reward of zeros, not nullopt, so the match still
  // counts.
  return reward.IsObject() ? json::Read<LocalMatchReward>(reward) : LocalMatchReward();
}

}  // namespace match
