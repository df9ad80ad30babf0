#pragma once

#include "metagame/model/seasons/season.h"
#include "metagame/model/shop/metagame_premium_config.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/season/season_assets.h"
#include "ui/theme/widgets.h"

namespace metagame {
struct RewardsSummary;
}

namespace ui {

class CharacterPicture;
class DateCountdown;
class UniformFontScaler;

// Popups about the pro pass, by their names in statistics.
ENUM(BattlePassSubscriptionPopupType, int32_t, BattlePassSubscriberPopupWithSeasonStart,
     BattlePassSubscriberPopupWithSeasonEnd, BattlePassConversionPopupWithPerks,
     BattlePassConversionPopupUnlockableRewards, BattlePassConversionPopupWithPeriodicity,
     BattlePassConversionPopupWithPremiumQuestCompleted, BattlePassStartFreeTierPopup)

// The perks of the pro pass, as a list or as plates in two columns.
class BattlePassPerksSummaryView : public core::Behaviour {
 public:
  static BattlePassPerksSummaryView& Create(theme::Parent parent);
  static BattlePassPerksSummaryView& CreatePlates(theme::Parent parent);
  void ApplyPremiumPerks(const metagame::PremiumPerksConfig& perks);
  int32_t TotalVisible() const;

 private:
  core::Ref<UniformFontScaler> _sizes;  // gives all plates the same text size
};

// The total of several rewards, with a line for each kind.
class BattlePassRewardsSummaryView : public core::Behaviour {
 public:
  static BattlePassRewardsSummaryView& Create(theme::Parent parent);
  void SetColumns(int columns);  // also stretches the view to its parent's width
  void SetRewards(const metagame::RewardsSummary& rewards);
  int32_t TotalVisible() const;
};

bool HasClassicPass(const Services& services);  // true if operators have chosen the classic layout
// Puts the champion on the card's left side with the classic layout, otherwise on its right side. Languages
// that are written from the right have the reverse.
void ApplyPassLayout(const Services& services, RectTransform& card);

// The frame of popups about a season: a card in the season's colours, with the player's champion.
class BattlePassPopupView : public PopupView {
 public:
  static constexpr float Width = 1013;

  core::Event<> Updated;  // each frame

  template <std::derived_from<BattlePassPopupView> T>
  static T& Create(std::string name) {
    T& view = PopupView::Create<T>(std::move(name), "", 1000);
    view.BuildCard();
    return view;
  }

  void Customize(const SeasonAssets& look, bool isClassic = false);
  void SetupCharacter(const Services& services);
  void SetSeason(const metagame::PlayerSeason& season);  // shows its number above its name
  void SetHeading(std::string_view key);
  void SetName(const LocalizedString& name);
  void SetMessage(const LocalizedString& message);
  void SetRemainingTime(int64_t seconds);
  void ApplyLayout(const Services& services) { ApplyPassLayout(services, *_card); }

 protected:
  RectTransform& Card() const { return *_card; }
  RectTransform& Contents() const { return *_contents; }  // below the message, beside the champion
  // Makes room for `lines` lines of contents, and for `below` units under them.
  void FitTo(int32_t lines, float below);
  void Update() override { Updated(); }

  bool _hasOwnTitle = false;  // for popups with another title than the season's name or logo
  bool _isForSubscribers = false;

 private:
  void BuildCard();
  void ColorContents();

  core::Ref<RectTransform> _card, _contents, _character;
  core::Ref<Image> _ground, _picture, _leftBar, _plate, _champion, _logo;
  core::Ref<CharacterPicture> _player;
  core::Color _contentsColor;
  core::Ref<Text> _heading, _number, _name, _message;
  core::Ref<DateCountdown> _time;
};

// Shows the time until the season ends.
template <std::derived_from<BattlePassPopupView> T>
class BattlePassPopupViewController : public PopupViewController<T> {
 public:
  using Season = std::shared_ptr<metagame::PlayerSeason>;

  BattlePassPopupViewController(T& view, const Services& services, Season season)
      : PopupViewController<T>(view), _services(services), _season(std::move(season)) {
    view.SetSeason(*_season);
    view.SetupCharacter(services);
    view.Updated.template Add<&BattlePassPopupViewController::ShowTime>(this);
    ShowTime();
    _looking = LoadSeasonAssets(services, _season->Season.CustomizationAsset)
                   ->ApplyToCallback([&view, isClassic = HasClassicPass(services)](const auto& look) {
                     if (look) view.Customize(*look, isClassic);
                   });
  }

 protected:
  const Services _services;
  const Season _season;

 private:
  void ShowTime() { this->TView().SetRemainingTime(_season->RemainingTime()); }
  core::Connection _looking;
};

}  // namespace ui
