#pragma once

#include "metagame/model/leagues/league_info.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/kit/screen_view.h"
#include "ui/theme/widgets.h"

namespace ui {

class DateCountdown;
class LeagueDivisionCellView;
class ScrollView;

// The leagues of players or of clubs, and where the player or club stands.
struct LeagueLadder {
  struct League {
    std::string Type, NameKey;
    std::optional<int32_t> BonusPercentage = {};  // added to bags; none: not shown
  };
  std::vector<League> Leagues;  // the lowest first
  std::string Current;
  int32_t Place = 0, Size = 0;                      // in the current league
  std::string_view PlaceKey = "league_your_place";  // the text before Place and Size
  std::function<int64_t()> SecondsLeft;             // null: the league is over
  std::function<core::Behaviour&(theme::Parent)>
      CreateOwnerPicture;  // a player's picture or club's badge, 128 high

  static LeagueLadder OfPlayer(const Services& services, std::string current);
};

// The ladder, with the highest league on top and a picture beside the current one.
class LeagueDivisionsScrollView : public core::Behaviour {
 public:
  static LeagueDivisionsScrollView& Create(theme::Parent parent);  // fills the parent

  // The picture starts beside `pictureLeagueType`. This may be another league than the current one, if
  // AnimateChangeLeague follows.
  void Setup(LeagueLadder ladder, std::string_view pictureLeagueType);
  void ScrollToLeague(std::string_view type);  // starts at the top
  void AnimateChangeLeague(std::string_view toLeague);

 protected:
  void Update() override;

 private:
  RectTransform& CellOf(std::string_view type) const;
  float HeightOf(std::string_view type) const;  // its middle, from the content's top

  LeagueLadder _ladder;
  std::vector<std::pair<std::string, core::Ref<RectTransform>>> _cells;
  core::Ref<ScrollView> _scroll;
  core::Ref<core::Behaviour> _player;
  core::Ref<DateCountdown> _time;  // of the current league
};

class LeagueDivisionsView : public ScreenView {
 public:
  static LeagueDivisionsView& Create(std::string_view titleKey);
  LeagueDivisionsScrollView& Divisions() const { return *_divisions; }

 private:
  core::Ref<LeagueDivisionsScrollView> _divisions;
};

// Shows what each league gives.
class LeagueDivisionsViewController final : public ScreenViewController<LeagueDivisionsView> {
 public:
  LeagueDivisionsViewController(std::string_view titleKey, LeagueLadder ladder);

 protected:
  void Present() override { TView().Divisions().ScrollToLeague(_current); }

 private:
  const std::string _current;
};

class LeagueDivisionsPopupView : public PopupView {
 public:
  static LeagueDivisionsPopupView& Create(std::string_view titleKey);

  LeagueDivisionsScrollView& Divisions() const { return *_divisions; }
  void SetupOutcome(int32_t comparison);  // above 0: promoted
  void AnimateOutcome();

 private:
  core::Ref<Text> _outcomeText;
  core::Ref<LeagueDivisionsScrollView> _divisions;
};

// Shows the league to which the player or their club moves after a league is over.
class LeagueDivisionsPopupViewController final : public PopupViewController<LeagueDivisionsPopupView> {
 public:
  LeagueDivisionsPopupViewController(const Services& services, std::string_view titleKey, LeagueLadder ladder,
                                     std::string oldLeagueType);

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
