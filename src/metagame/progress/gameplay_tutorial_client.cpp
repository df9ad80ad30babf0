#include "metagame/progress/gameplay_tutorial_client.h"

#include "engine/core/fields.h"
#include "platform/modules/logger.h"

namespace metagame {

void GameplayTutorialClient::Send(const std::string& route, const json::Value& parameters,
                                  net::SuccessCallback success) {
  _queue->Request(
      route, parameters, std::move(success), [route](const net::MetagameClientErrorResponse& error) {
        platform::Logger::LogError("Error on {0}: {1} - {2}", {route, error.Code, json::Write(error.Data)});
      });
}

void GameplayTutorialClient::Finish(Tutorials tutorial, int32_t step, json::Value parameters,
                                    net::SuccessCallback success) {
  const std::string id = TutorialExtensions::GetTutorialId(tutorial);
  _tutorialCache->SetTutorialStep(id, step + 1);
  json::Value all = json::Object({{"id", id}, {"step", step + 1}});
  for (const auto& [key, value] : parameters.Members()) all.Set(key, value);
  Send("metagame.playerHandler.finishTutorialStep", all, std::move(success));
}

void GameplayTutorialClient::FinishTutorialStep(Tutorials tutorial, int32_t step, Success success) {
  Finish(tutorial, step, json::Object(),
         [player = _playerCache, characters = _trophyCache,
          success = std::move(success)](const json::Value& payload) {
           if (const json::Value& reward = payload["reward"]; reward.IsObject()) {
             const auto amount = [&](const char* key) {
               return reward.Contains(key) ? json::Read<int32_t>(reward[key], json::Lenient, key) : 0;
             };
             const int32_t trophies = amount("trophies");
             player->AddTrophies(trophies);
             player->AddSoftCurrency(amount("softCurrency"));
             player->AddHardCurrency(amount("hardCurrency"));
             characters->AddTrophies(trophies);
           }
           if (success) success();
         });
}

void GameplayTutorialClient::FinishTutorialStepWithReward(Tutorials tutorial, int32_t step, Prize success,
                                                          bool useGems) {
  Finish(tutorial, step, json::Object({{"useGem", useGems}}), std::move(success));
}

bool GameplayTutorialClient::IsInUpgradeTutorial(int32_t step) const {
  constexpr auto kTutorial = Tutorials::V2MetagameUpgradeTutorial;
  return _tutorialCache->GetCurrentOnboardingTutorial() == kTutorial &&
         _tutorialCache->GetTutorialStep(kTutorial) == step;
}

void GameplayTutorialClient::FinishTutorialUpgradeRacketStep(Success success) {
  if (IsInUpgradeTutorial(1)) FinishTutorialStep(Tutorials::V2MetagameUpgradeTutorial, 1, std::move(success));
}

void GameplayTutorialClient::FinishTutorialOpenBagStep(Tutorials tutorial, bool forceOpen, int32_t index,
                                                       Prize success) {
  if (tutorial != Tutorials::V2MetagameUpgradeTutorial || !IsInUpgradeTutorial(0)) return;
  const auto onOpen = [bags = _bagCache, player = _playerCache, index,
                       success = std::move(success)](const json::Value& prize) {
    player->RemoveHardCurrency(bags->GetHardCurrencyAmountToForceOpen(index));
    bags->CollectedPrize(index);
    if (success) success(prize);
  };
  FinishTutorialStepWithReward(tutorial, 0, onOpen, forceOpen);
}

void GameplayTutorialClient::SkipOnboarding(Success success) {
  Send("metagame.playerHandler.skipOnboarding", json::Object(),
       [success = std::move(success)](const json::Value&) {
         if (success) success();
       });
}

}  // namespace metagame
