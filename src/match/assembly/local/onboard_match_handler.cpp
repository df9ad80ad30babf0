#include "match/assembly/local/onboard_match_handler.h"

#include "engine/core/dispatch_queue.h"
#include "match/netcode/messages/match_ended_message.h"
#include "match/netcode/messages/prepare_match_message.h"

namespace match {

OnboardMatchHandler::OnboardMatchHandler(std::shared_ptr<ClientMatch> match,
                                         MatchHandler::Surroundings surroundings)
    : _match(std::move(match)), _around(std::move(surroundings)) {
  const core::Ref<OnboardMatchHandler> self(this);
  GameplayClient& client = _match->Client();
  client.OnMatchStarted([self](const StartGameMessage&) {
    if (self) self->OnStartMatch();
  });
  client.OnMatchEnded([self](const MatchEndedMessage& message) {
    if (self) self->OnMatchEnded(message);
  });
  client.OnMatchCancelled([self, navigation = _around.Navigation] {
    if (self) navigation->Cancel();  // its reward was refused
  });
  _around.EndMatch->SetupActions(
      [self] {
        if (self) self->Destroy();
      },
      [navigation = _around.Navigation] { navigation->ExitMatch(); });
}

void OnboardMatchHandler::OnStartMatch() {
  // The first picture of the match is drawn under the loading view.
  core::DispatchQueue::Post([screen = _around.Screen] { screen->DismissLoading("loading"); });
  _around.Analytics->StartFrameRate("TutorialGamePlay");
  _match->Loop().Start();
}

void OnboardMatchHandler::OnMatchEnded(const MatchEndedMessage& message) {
  _around.Analytics->CompleteFrameRate();
  _match->StopMonitoring();
  _around.EndMatch->SetupResults(message.Result);
  _around.EndMatch->ShowTapToContinue();
  _around.Screen->OnMatchEnded();
  _around.Screen->PresentEndMatch();
  _around.Rewards->HandleReward(message);
}

void OnboardMatchHandler::Destroy() {
  if (std::exchange(_destroyed, true)) return;
  _match->Destroy();
  _around.Analytics->ResetMatchMemory();
}

}  // namespace match
