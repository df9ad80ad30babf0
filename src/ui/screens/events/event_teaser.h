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
  static EventTeaserView& CreatePage();  // within another screen, which has a ground and leaves room

  void SetTexts(std::string_view header, std::string_view title, const LocalizationArguments& message);
  void ShowAnyChampion(const Services& services);  // of those that are there
  void TransitionEnter();

 private:
  static EventTeaserView& CreateIn(RectTransform& whole, RectTransform& room);

  core::Ref<Text> _header, _title, _message;
  core::Ref<CharacterPicture> _character;
  core::Ref<FxActionPlayer> _transitionEnter;
};

// Stands where events will be: one of the champions, and when there is more to see.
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
