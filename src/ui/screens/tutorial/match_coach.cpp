#include "ui/screens/tutorial/match_coach.h"

#include "ui/screens/tutorial/storyboard.h"

namespace ui {

void MatchCoach::Say(std::vector<LocalizedString> texts, std::function<void()> understood) {
  constexpr float reached = 1;  // seconds in which the player sees that the last goal was reached
  auto& story = StoryboardPresenter::Begin(_services, *_screen).Delay(reached);
  for (LocalizedString& text : texts) story.ThenShowMessage({.Text = std::move(text)});
  story.ThenEndWith(std::move(understood)).Run();
}

void MatchCoach::ShowGoal(const LocalizedString& goal, std::function<void()> understood) {
  StoryboardPresenter::Begin(_services, *_screen).ThenShowGoal(goal).ThenEndWith(std::move(understood)).Run();
}

}  // namespace ui
