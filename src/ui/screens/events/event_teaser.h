#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/localization/localized_string.h"

namespace metagame {
struct TourConfig;
}

namespace ui {

class CharacterPicture;
class FxActionPlayer;
class RectTransform;
class Text;

class EventTeaserView : public RegularView {
 public:
  static EventTeaserView& Create();
  // Creates the view without background and margins, for a screen that has its own.
  static EventTeaserView& CreatePage();

  void SetTexts(std::string_view header, std::string_view title, const LocalizationArguments& message);
  void ShowAnyChampion(const Services& services);  // one whose model is loaded
  void TransitionEnter();

 private:
  static EventTeaserView& CreateIn(RectTransform& whole, RectTransform& room);

  core::Ref<Text> _header, _title, _message;
  core::Ref<CharacterPicture> _character;
  core::Ref<FxActionPlayer> _transitionEnter;
};

// Takes the place of events until there are some: shows a champion, and says when to come back.
class EventTeaserViewController : public ViewControllerImplementation<EventTeaserView> {
 public:
  explicit EventTeaserViewController(const Services& services);

  void SetUpEventsLocked(const metagame::TourConfig& minTour);
  void SetUpTournamentLocked(const metagame::TourConfig& minTour);
  void SetUpComingSoon();

 protected:
  void Present() override;

 private:
  const Services _services;
};

}  // namespace ui
