#pragma once

#include "ui/screens/rewards/prize_card.h"

namespace ui {

class AnimatedButton;
class Grid;
class Group;

// Where a few prizes are shown, and their bag. Heights are relative to the middle of a FittedBody.
struct SummaryLayout {
  size_t most = 0;  // the most prizes that this layout has room for
  float cardScale = 1;
  int columns = 3;
  float firstRow = 0;              // the middle of the first row
  float bagScale = 1, ground = 0;  // `bagScale` 1: the bag's size while prizes come out

  static const SummaryLayout* Of(size_t prizes);  // null if there are so many that they fill the screen
};

// Shows all prizes of a bag together.
class PrizeSummary : public core::Behaviour {
 public:
  static PrizeSummary& Create(theme::Parent parent);  // hidden

  core::Event<> CustomButtonClicked;

  // Without `customButtonText`, a tap anywhere continues, and a hint says so. `hasBag` moves the cards up, to
  // make room for the bag below them.
  void ShowPrizeSummary(std::span<const BagItemPrizeData> prizes, bool keepCardSize, bool hasBag,
                        const std::optional<LocalizedString>& customButtonText);
  core::Vector2 CardsMiddle() const;
  void TapToContinueTransition(std::function<void()> callback);

 private:
  void OnCustomButton();
  void Sparkle();

  core::Ref<Grid> _gridContainer;
  core::Ref<RectTransform> _sparkles;
  core::Ref<Text> _tapToContinue;
  core::Ref<AnimatedButton> _customButton;
};

// Cards that the player may reroll, as often as the bag allows.
class PrizeReroll : public core::Behaviour {
 public:
  static PrizeReroll& Create(theme::Parent parent);  // hidden

  core::Event<const std::string&> CardClicked;  // the item's id
  core::Event<> CardBurnt, SkipRerollClicked;

  void ShowPrizeReroll(std::span<const BagItemPrizeData> cards, int32_t left, int32_t total);
  void RerollCard(const std::string& itemId, int32_t left);
  void RestoreCard(int32_t left);
  void HidePrizeReroll();

 private:
  struct Card {
    std::string itemId;
    core::Ref<RectTransform> place;
    core::Ref<CardView> view;
  };
  void SetRerollsLeft(int32_t left);
  void StartShake();
  void StopShake();

  core::Ref<Group> _group;
  core::Ref<Grid> _gridContainer;
  core::Ref<Text> _rerollsLeftTitle;
  core::Ref<AnimatedButton> _skipRerollConfirmButton;
  std::vector<Card> _cards;
  int32_t _totalRerolls = 0;
  core::Ref<RectTransform> _burning;  // the flames on the card that is being rerolled
};

}  // namespace ui
