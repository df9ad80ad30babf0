#pragma once

#include "engine/core/enumeration.h"
#include "ui/framework/view.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/lineup/profile_deck_view.h"

namespace ui {

class AnimatedButton;
class DeckPowerButton;
class DeckStatsView;
class DeckTabBar;
class FormToggleView;
class LevelCapMenu;
class TrophyCounterView;

// The upper half has room for the champion, between the lineup's attributes and some buttons. The lower half
// is a sheet with the champion's decks.
class LineupView : public RegularView {
 public:
  static LineupView& Create();

  core::Event<> StatsClicked;  // the lineup's power was touched
  core::Event<> OutfitsClicked, MoveClicked, DeckNameClicked, BestDeckClicked, SelectClicked,
      LevelCapInfoClicked;

  ProfileDeckView& Deck() const { return *_deckView; }
  DeckTabBar& Tabs() const { return *_tabs; }
  DeckStatsView& Stats() const { return *_deckStatsView; }
  LevelCapMenu& CapMenu() const { return *_levelCapMenu; }
  TrophyCounterView& NamePlate() const { return *_trophyCounterView; }
  FormToggleView& FormToggle() const { return *_formToggle; }
  RectTransform& Downloading() const { return *_downloading; }  // place for the champion's download progress
  RectTransform& PowerHolder() const { return *_powerHolder; }
  AnimatedButton& SelectButton() const { return *_selectButton; }
  RectTransform& MoveButton() const;

  // One of these is shown beside the champion.
  enum class StatsViewType : uint8_t { RegularStats, CapMenu, CappedStats };
  void SwitchStatsView(StatsViewType type);

  void SetupDeckPower(int32_t power, std::optional<int32_t> cappedPower = {});
  void SetupTexts(const LocalizedString& playStyle, const LocalizedString& deckName);
  void SetupLevelCapMessage(std::optional<LocalizedString> message);  // none: no card is above the cap
  void SetupButtons(bool hasSkins, bool hasSignatureMoves, bool hasDeckRecommendation);
  void SetupSignatureMoveButton(bool hasMove);  // false: the button says "coming soon"
  void SetupDeckRecommendationNewBadge(bool isNew);
  void SetupGround(const Fill& color);     // the champion's colour
  void SetActiveCharacter(bool isActive);  // an active champion can't be selected again

  void PlayEnter();

 private:
  core::Ref<RectTransform> _top, _bottom, _powerHolder, _downloading;
  core::Ref<ProfileDeckView> _deckView;
  core::Ref<DeckTabBar> _tabs;
  core::Ref<DeckStatsView> _deckStatsView;
  core::Ref<LevelCapMenu> _levelCapMenu;
  core::Ref<TrophyCounterView> _trophyCounterView;
  core::Ref<FormToggleView> _formToggle;
  core::Ref<Image> _sheet;
  core::Ref<DeckPowerButton> _deckPower;
  core::Ref<Text> _playStyle, _deckName, _levelCapMessage;
  core::Ref<AnimatedButton> _skinsButton, _moveButton, _bestDeckButton, _selectButton;
  core::Ref<CardBadge> _bestDeckBadge;
};

}  // namespace ui
