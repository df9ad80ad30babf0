#pragma once

#include "metagame/model/leagues/league_info.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/kit/screen_view.h"
#include "ui/theme/widgets.h"

namespace ui {

class DateCountdown;
class LeagueDivisionCellView;
class PlayerPictureView;
class ScrollView;

// The ladder of all leagues, the highest on top, with the player's picture beside the one in which he stands.
class LeagueDivisionsScrollView : public core::Behaviour {
 public:
  static LeagueDivisionsScrollView& Create(theme::Parent parent);  // all over it

  // The picture may stand beside another league than his: he is about to move.
  void Setup(const Services& services, std::string_view playerImageLeagueType,
             std::string_view currentLeagueType);
  void ScrollToLeague(std::string_view type);  // from the top, at which it begins
  void AnimateChangeLeague(std::string_view toLeague);

 protected:
  void Update() override;

 private:
  RectTransform& CellOf(std::string_view type) const;
  float HeightOf(std::string_view type) const;  // its middle, from the content's top

  Services _services;
  std::vector<std::pair<std::string, core::Ref<RectTransform>>> _cells;
  core::Ref<ScrollView> _scroll;
  core::Ref<PlayerPictureView> _player;
  core::Ref<DateCountdown> _time;  // of his league
};

class LeagueDivisionsView : public ScreenView {
 public:
  static LeagueDivisionsView& Create();
  LeagueDivisionsScrollView& Divisions() const { return *_divisions; }

 private:
  core::Ref<LeagueDivisionsScrollView> _divisions;
};

// What each league gives.
class LeagueDivisionsViewController final : public ScreenViewController<LeagueDivisionsView> {
 public:
  explicit LeagueDivisionsViewController(const Services& services);

 protected:
  void Present() override;

 private:
  const Services _services;
};

class LeagueDivisionsPopupView : public PopupView {
 public:
  static LeagueDivisionsPopupView& Create();

  LeagueDivisionsScrollView& Divisions() const { return *_divisions; }
  void SetupOutcome(int32_t comparison);  // above 0: he has risen
  void AnimateOutcome();

 private:
  core::Ref<Text> _outcomeText;
  core::Ref<LeagueDivisionsScrollView> _divisions;
};

// Where the player goes from a league that is over.
class LeagueDivisionsPopupViewController final : public PopupViewController<LeagueDivisionsPopupView> {
 public:
  LeagueDivisionsPopupViewController(const Services& services, std::string oldLeagueType,
                                     std::string newLeagueType);

 protected:
  void Present() override;

 private:
  const Services _services;
  const std::string _oldLeagueType, _newLeagueType;
};

std::shared_ptr<LeagueDivisionsViewController> CreateLeagueDivisionsViewController(const Services& services);
std::shared_ptr<LeagueDivisionsPopupViewController> CreateLeagueDivisionsPopupViewController(
    const Services& services, std::string oldLeagueType, std::string newLeagueType);

}  // namespace ui
