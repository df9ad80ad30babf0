/*
 * Connects the events of a guided match to the views, analytics and rewards around it. The
 * constructor registers the callbacks; the start event then sets the loop going, and the end event
 * shows the result and passes on the reward. The end view's two actions destroy the match and
 * leave it.
 */
#include "match/assembly/local/onboard_match_handler.h"

#include "engine/core/dispatch_queue.h"
#include "match/netcode/messages/match_ended_message.h"
#include "match/netcode/messages/prepare_match_message.h"

namespace match {

OnboardMatchHandler::OnboardMatchHandler(std::shared_ptr<ClientMatch> match,
                                         MatchHandler::Dependencies surroundings)
    : _match(std::move(match)), _surroundings(std::move(surroundings)) {
  // The callbacks test this reference when they run, and do nothing once it is empty.
  const core::Ref<OnboardMatchHandler> self(this);
  GameplayClient& client = _match->Client();
  client.OnMatchStarted([self](const StartGameMessage&) {
    if (self) self->OnStartMatch();
  });
  client.OnMatchEnded([self](const MatchEndedMessage& message) {
    if (self) self->OnMatchEnded(message);
  });
  client.OnMatchCancelled([self, navigation = _surroundings.Navigation] {
    if (self) navigation->Cancel();  // the back end didn't grant the reward
  });
  // Destroying needs this handler, but leaving captures the navigation itself, so it doesn't
  // depend on the handler.
  _surroundings.EndMatch->SetupActions(
      [self] {
        if (self) self->Destroy();
      },
      [navigation = _surroundings.Navigation] { navigation->ExitMatch(); });
}

void OnboardMatchHandler::OnStartMatch() {
  // Posted, so that the loading view still covers the match's first frame.
  core::DispatchQueue::Post([screen = _surroundings.Screen] { screen->DismissLoading("loading"); });
  _surroundings.Analytics->StartFrameRate("TutorialGamePlay");
  _match->Loop().Start();
}

// The results are filled in before the end view is presented. The reward handler is read here and
// not earlier, so one that SetRewardHandler sets during the match still gets the message.
void OnboardMatchHandler::OnMatchEnded(const MatchEndedMessage& message) {
  _surroundings.Analytics->CompleteFrameRate();
  _match->StopMonitoring();
  _surroundings.EndMatch->SetupResults(message.Result);
  _surroundings.EndMatch->ShowTapToContinue();
  _surroundings.Screen->OnMatchEnded();
  _surroundings.Screen->PresentEndMatch();
  _surroundings.Rewards->HandleReward(message);
}

void OnboardMatchHandler::Destroy() {
  // The flag is set before the work, so a second call returns at once, even one made while the
  // match is being destroyed.
  if (std::exchange(_destroyed, true)) return;
  _match->Destroy();
  _surroundings.Analytics->ResetMatchMemory();
}

}  // namespace match
