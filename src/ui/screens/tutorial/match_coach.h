#pragma once

#include "modes/tutorial/coach.h"
#include "ui/framework/client_services.h"

namespace ui {

class ViewController;

// The coach over a match. The match's systems need the coach before the match has a screen:
//
//   const auto coach = core::Make<MatchCoach>(services);
//   settings.Services.Provide<modes::ICoach>(coach);
//   _built = BallMachineMatch::Build(std::move(settings), services, wireframe);
//   coach->SpeakOver(*_built.Screen);
class MatchCoach final : public core::Object, public modes::ICoach {
 public:
  explicit MatchCoach(const Services& services) : _services(services) {}

  void SpeakOver(ViewController& screen) { _screen = &screen; }

  void Say(std::vector<LocalizedString> texts, std::function<void()> understood) override;
  void ShowGoal(const LocalizedString& goal, std::function<void()> understood) override;

 private:
  const Services _services;
  core::Ref<ViewController> _screen;
};

}  // namespace ui
