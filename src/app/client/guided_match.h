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

// A new player's match against somebody easy: his first opponent, or for a short one the coach. It runs in his own
// process; the back end hears that he has won, and pays for it once.
class GuidedMatch final : public core::Object {
 public:
  GuidedMatch(const ui::Services& services, match::OnboardLocalServerMatchConfiguration config,
              bool playsItself);
  ~GuidedMatch() override;

  core::Task<> Left() const;  // once he is done with it

 private:
  void Show(match::ClientMatch::Settings settings);
  void Teach();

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

// What a new player is taught away from home, for as long as somebody holds this.
class FirstLessons final : public core::Object {
 public:
  explicit FirstLessons(const ui::Services& services, bool playsItself = false)
      : _services(services), _playsItself(playsItself) {}
  ~FirstLessons() override;

  // All end once he has left.
  core::Task<> LearnOnCourt();  // what he hasn't learned yet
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

// Lets new players learn to play before they first come home.
void ProvideLessons(session::RootServices& root, bool playsItself);

}  // namespace app
