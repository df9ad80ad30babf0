#pragma once

#include "engine/core/task.h"
#include "match/assembly/client/client_match.h"
#include "match/assembly/local/onboard_local_match_configuration.h"
#include "ui/framework/client_services.h"
#include "ui/screens/match/shown_match.h"

namespace match {
class Contexts;
class LocalMatch;
class OnboardMatchHandler;
}  // namespace match
namespace session {
struct RootServices;
}
namespace ui {
class MatchExits;
class MatchFrame;
}  // namespace ui

namespace app {

enum class MatchLesson : int32_t;

// A lesson for a player with an account. It runs in his own process; the back end hears that he has learned it, and
// pays for it once.
class GuidedMatch final : public core::Object {
 public:
  // Who tries again can't lose. `exit` is called once he is done with it. Then the match may end, but not within the
  // call.
  GuidedMatch(const ui::Services& services, MatchLesson lesson, bool isAnotherTry,
              std::function<void()> exit);
  ~GuidedMatch() override;

  match::Contexts* Contexts() const;  // null until it has begun

 private:
  void Show(match::ClientMatch::Settings settings);
  void Begin();
  void Teach();

  const ui::Services _services;
  const MatchLesson _lesson;
  const bool _isAnotherTry;
  const match::OnboardLocalServerMatchConfiguration _config;
  const std::shared_ptr<ui::MatchFrame> _frame;
  const std::shared_ptr<ui::MatchExits> _exits;
  std::shared_ptr<match::LocalMatch> _local;
  ui::ShownMatch _shown;
  std::shared_ptr<match::OnboardMatchHandler> _handler;
};

// The lessons that a new player still needs, one after the other.
class FirstLessons final : public core::Object {
 public:
  explicit FirstLessons(const ui::Services& services) : _services(services) {}

  core::Task<> Play();  // until he has learned them all
  const std::shared_ptr<GuidedMatch>& Match() const { return _match; }

 private:
  const ui::Services _services;
  std::shared_ptr<GuidedMatch> _match;
};

// Lets new players have them before they first come home.
void ProvideLessons(session::RootServices& root);

}  // namespace app
