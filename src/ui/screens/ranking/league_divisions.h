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

// The leagues of players or of clubs, and who stands where.
struct LeagueLadder {
  struct League {
    std::string Type, NameKey;
    std::optional<int32_t> BonusPercentage = {};  // that it adds to bags; none: it isn't about that
  };
  std::vector<League> Leagues;  // the lowest first
  std::string Current;
  int32_t Place = 0, Size = 0;                                 // there
  std::string_view PlaceKey = "league_your_place";             // the words before them
  std::function<int64_t()> SecondsLeft;                        // null: it is over
  std::function<core::Behaviour&(theme::Parent)> CreateWhose;  // his picture, or its badge: 128 high

  static LeagueLadder OfPlayer(const Services& services, std::string current);
};

// The ladder, the highest league on top, with a picture of who stands there.
class LeagueDivisionsScrollView : public core::Behaviour {
 public:
  static LeagueDivisionsScrollView& Create(theme::Parent parent);  // all over it

  // The picture may stand beside another league than his: he is about to move.
  void Setup(LeagueLadder ladder, std::string_view pictureLeagueType);
  void ScrollToLeague(std::string_view type);  // from the top, at which it begins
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
  core::Ref<DateCountdown> _time;  // of his league
};

class LeagueDivisionsView : public ScreenView {
 public:
  static LeagueDivisionsView& Create(std::string_view titleKey);
  LeagueDivisionsScrollView& Divisions() const { return *_divisions; }

 private:
  core::Ref<LeagueDivisionsScrollView> _divisions;
};

// What each league gives.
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
  void SetupOutcome(int32_t comparison);  // above 0: he has risen
  void AnimateOutcome();

 private:
  core::Ref<Text> _outcomeText;
  core::Ref<LeagueDivisionsScrollView> _divisions;
};

// Where the player or his club goes from a league that is over.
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
