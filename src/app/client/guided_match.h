#pragma once

#include "engine/core/task.h"
#include "match/assembly/client/client_match.h"
#include "match/assembly/local/onboard_local_match_configuration.h"
#include "ui/framework/client_services.h"
#include "ui/screens/match/shown_match.h"

namespace match {
class LocalMatch;
class OnboardMatchHandler;
}  // namespace match
namespace session {
struct RootServices;
}
namespace ui {
class FirstLesson;
class MatchExits;
class MatchFrame;
}  // namespace ui

namespace app {

class AutoPlayer;
class AutoPupil;

// A new player's match against an easy bot: the first opponent or, in the short match, the coach. It runs in
// the player's own process. The back end is told about the victory and rewards it once.
class GuidedMatch final : public core::Object {
 public:
  GuidedMatch(const ui::Services& services, match::OnboardLocalServerMatchConfiguration config,
              bool playsItself);
  ~GuidedMatch() override;

  core::Task<> Left() const;  // ends when the player has left the match

 private:
  void Show(match::ClientMatch::Settings settings);
  void StartTutorial();

  const ui::Services _services;
  const bool _playsItself;
  const match::OnboardLocalServerMatchConfiguration _config;
  const std::shared_ptr<ui::MatchFrame> _frame;
  const std::shared_ptr<ui::MatchExits> _exits;
  std::shared_ptr<match::LocalMatch> _local;
  ui::ShownMatch _shown;
  std::shared_ptr<match::OnboardMatchHandler> _handler;
  std::unique_ptr<AutoPlayer> _autoPlayer;
  std::unique_ptr<AutoPupil> _autoPupil;
};

// The lessons that new players get outside of the home screen. They last as long as this object.
class FirstLessons final : public core::Object {
 public:
  explicit FirstLessons(const ui::Services& services, bool playsItself = false)
      : _services(services), _playsItself(playsItself) {}
  ~FirstLessons() override;

  // These tasks end when the player has left the lesson.
  core::Task<> LearnOnCourt();  // the chapters that the player hasn't finished
  core::Task<> MeetFirstOpponent();
  core::Task<> MeetCoach();  // in a short match

 private:
  core::Task<> Play(match::OnboardLocalServerMatchConfiguration config);

  const ui::Services _services;
  const bool _playsItself;
  std::shared_ptr<ui::FirstLesson> _court;
  std::shared_ptr<GuidedMatch> _match;
  std::unique_ptr<AutoPlayer> _autoPlayer;
  std::unique_ptr<AutoPupil> _autoPupil;
};

// Lets new players learn to play before they see the home screen for the first time.
void ProvideLessons(session::RootServices& root, bool playsItself);

}  // namespace app
