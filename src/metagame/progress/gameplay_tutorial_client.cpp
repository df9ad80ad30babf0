/*
 * Sends finished tutorial steps to the back end and brings the local caches in line. The step
 * requests go through Finish, which moves the tutorial cache on before it queues the request.
 * Rewards and costs are booked only once the answer has come, so a failed request changes no
 * currency or trophies. The two upgrade tutorial methods first check the cached step, and so must
 * run before that step is moved on.
 */
#include "metagame/progress/gameplay_tutorial_client.h"

#include "engine/core/fields.h"
#include "net/metagame/request_options.h"

namespace metagame {

core::Task<json::Value> GameplayTutorialClient::Finish(Tutorials tutorial, int32_t step,
                                                       std::optional<bool> useGems) {
  const std::string id = TutorialExtensions::GetTutorialId(tutorial);
  // The cache holds the step to do next, so finishing step 1 stores 2. Readers see it without
  // waiting for the answer.
  _tutorialCache->SetTutorialStep(id, step + 1);
  json::Value parameters = json::Object({{"id", id}, {"step", step + 1}});
  // The key is left out for plain steps, but sent as false when a prize is opened without gems.
  if (useGems) parameters.Set("useGem", *useGems);
  return _queue->RequestAsync("metagame.playerHandler.finishTutorialStep", parameters, net::kRetryOrRestart);
}

core::Task<> GameplayTutorialClient::FinishTutorialStep(Tutorials tutorial, int32_t step) {
  const auto player = _playerCache;  // this client may be gone when the answer comes
  const auto characters = _trophyCache;
  const json::Value answer = co_await Finish(tutorial, step, std::nullopt);
  const json::Value reward = answer["reward"];
  if (!reward.IsObject()) co_return;
  const auto amount = [&](const char* key) {
    // A reward may hold only some of the amounts; the others count as 0.
    return reward.Contains(key) ? json::Read<int32_t>(reward[key], json::Lenient, key) : 0;
  };
  const int32_t trophies = amount("trophies");
  player->AddTrophies(trophies);
  player->AddSoftCurrency(amount("softCurrency"));
  player->AddHardCurrency(amount("hardCurrency"));
  // The trophies count twice: in the player's total above and here for the character of the active
  // deck.
  characters->AddTrophies(trophies);
}

core::Task<json::Value> GameplayTutorialClient::FinishTutorialStepWithReward(Tutorials tutorial, int32_t step,
                                                                             bool useGems) {
  // Credits nothing to the caches; the caller gets the answer and has to do that.
  return Finish(tutorial, step, useGems);
}

bool GameplayTutorialClient::IsInUpgradeTutorial(int32_t step) const {
  constexpr auto kTutorial = Tutorials::V2MetagameUpgradeTutorial;
  // The step alone wouldn't do, as it is also 0 while the player is still in an earlier tutorial.
  return _tutorialCache->GetCurrentOnboardingTutorial() == kTutorial &&
         _tutorialCache->GetTutorialStep(kTutorial) == step;
}

core::Task<> GameplayTutorialClient::FinishTutorialUpgradeRacketStep() {
  return IsInUpgradeTutorial(1) ? FinishTutorialStep(Tutorials::V2MetagameUpgradeTutorial, 1)
                                : core::Task<>::Completed();
}

core::Task<json::Value> GameplayTutorialClient::FinishTutorialOpenBagStep(Tutorials tutorial, bool forceOpen,
                                                                          int32_t index) {
  if (tutorial != Tutorials::V2MetagameUpgradeTutorial || !IsInUpgradeTutorial(0)) co_return json::Object();
  const auto player = _playerCache;
  const auto bags = _bagCache;
  // Computed before the request, as the price falls with time.
  const int32_t gems = forceOpen ? bags->GetHardCurrencyAmountToForceOpen(index) : 0;
  const json::Value prize = co_await Finish(tutorial, 0, forceOpen);
  // Paid only after the answer, with the price from before the request. Without forceOpen this
  // removes 0.
  player->RemoveHardCurrency(gems);
  bags->CollectedPrize(index);
  co_return prize;
}

core::Task<> GameplayTutorialClient::SkipOnboarding() {
  // Leaves the tutorial cache as it is, so the current onboarding tutorial doesn't change through
  // this call.
  return _queue->RequestAsync("metagame.playerHandler.skipOnboarding", json::Object(), net::kRetryOrRestart)
      .WithoutValue();
}

}  // namespace metagame
