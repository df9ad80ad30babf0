/*
 * Puts the score display and the score change display on one canvas and shows timed messages one
 * after another. A message stays at the front of the queue while it is on screen; when its time is
 * up, its completion action runs and the next one starts. A scored point goes through this queue
 * and also moves the players' bubbles for as long as it shows.
 */
#include "presentation/hud/gameplay_view.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "presentation/hud/scores/score_change_view.h"

namespace presentation {

namespace {
constexpr float kDepth = 3, kExposureSeconds = 2.6f;
}

GameplayView& GameplayView::Create() {
  auto& view = ui::Canvas::Create("GameplayView", kDepth).GetObject().Add<GameplayView>();
  view._scoresView = &GameplayScoresView::Create(view.GetTransform());
  view._scoreChangeView = &GameplayScoreChangeView::Create(view.GetTransform());
  // The change display reports back through these events: one tells the score display that the
  // change has ended, the other shows the score that SetupScore held back.
  view._scoreChangeView->ScoreChangeEnded.Add<&GameplayScoresView::OnScoreChangeEnd>(view._scoresView.Get());
  view._scoreChangeView->ScoreShown.Add<&GameplayView::ShowScore>(&view);
  return view;
}

void GameplayView::SetupScore(const std::string& homeScore, const std::string& visitorScore) {
  // Stored in any case, because a score that is held back now is read from here when ScoreShown is
  // raised.
  _scores = {homeScore, visitorScore};
  if (!_scoreChangeView->HoldsScoreBack()) ShowScore();
}

void GameplayView::Setup(const GameplayScoresView::Player& home, const GameplayScoresView::Player& visitor,
                         float intermission) {
  _scoresView->Setup(home, visitor);
  _scoreChangeView->Setup(home.Name, visitor.Name, intermission);
  _scoreChangeView->SetupCharacters(home.Champion, visitor.Champion);
  _scoreChangeView->SetupClubInfo(home.Club, visitor.Club);
}

bool GameplayView::CanShowMessage(UIMessageType type) const {
  // The message on screen is still in the queue, so its type counts as taken until its time is up.
  return std::ranges::find(_messageQueue, type, &UIMessageWrapper::MessageType) == _messageQueue.end();
}

void GameplayView::EnqueueUIMessage(UIMessageWrapper message) {
  // A second message of a type that is already waiting or showing is dropped, not queued.
  if (!CanShowMessage(message.MessageType)) return;
  _messageQueue.push_back(std::move(message));
  // A size of 1 means that nothing was showing, so this message has to start the chain. With one
  // on screen the size is 2, and the end of that one starts the next.
  if (_messageQueue.size() == 1) ShowFirstMessage();
}

void GameplayView::ShowFirstMessage() {
  const UIMessageWrapper& message = _messageQueue.front();
  // The tween changes nothing and serves as a timer. Its end handler reads the front of the queue
  // anew instead of capturing `message`, a reference that pop_front makes invalid.
  core::Tween::Run(*this, message.ExposureTime, [](float) {}).OnEnd([this] {
    // Runs before the message is removed. If the action enqueues another message, the size is at
    // least 2, so that one waits and is started below instead of being started twice.
    _messageQueue.front().OnCompleteAction();
    _messageQueue.pop_front();
    if (!_messageQueue.empty()) ShowFirstMessage();
  });
  message.OnStartAction();
}

// Called in every step of the pause between points. Shows the change once.
void GameplayView::ShowScoreChange(SetScored setScored, const std::string& homeScore,
                                   const std::string& visitorScore, bool isFootballGoal) {
  // EnqueueUIMessage checks this as well, but asking first avoids copying the scores into a new
  // message in every step.
  if (!CanShowMessage(UIMessageType::MessageScoreChanged)) return;
  // The actions capture the scores by value, since the message may wait behind others long after
  // the caller's strings are gone.
  EnqueueUIMessage({.ExposureTime = kExposureSeconds,
                    .MessageType = UIMessageType::MessageScoreChanged,
                    .OnStartAction =
                        [=, this] {
                          (*_scoreChangeView.*setScored)(homeScore, visitorScore, isFootballGoal);
                          // Bubbles move when the message really starts, not when it is queued;
                          // the completion action moves them back.
                          Expressions.OnScoreChange(true);
                        },
                    .OnCompleteAction = [this] { Expressions.OnScoreChange(false); }});
}

void GameplayView::SetupHomeScore(const std::string& homeScore, const std::string& visitorScore,
                                  bool isFootballGoal) {
  // The member pointer chooses which side is shown as the scorer; the rest is the same for both.
  ShowScoreChange(&GameplayScoreChangeView::SetPlayerScored, homeScore, visitorScore, isFootballGoal);
}
void GameplayView::SetupOpponentScore(const std::string& homeScore, const std::string& visitorScore,
                                      bool isFootballGoal) {
  ShowScoreChange(&GameplayScoreChangeView::SetOpponentScored, homeScore, visitorScore, isFootballGoal);
}

}  // namespace presentation
