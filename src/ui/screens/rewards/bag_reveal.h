#pragma once

#include "metagame/model/rewards/bag_prize.h"
#include "ui/screens/rewards/bag_item_prize_data.h"

namespace ui {

enum class SummarizeScreenType : uint8_t { TapToContinue, CustomButton };

// A bag's prizes, and how to show them.
struct BagPrizes {
  int32_t SoftCurrency = 0, HardCurrency = 0;
  std::vector<BagItemPrizeData> Cards;  // in the order in which they show
  SummarizeScreenType SummarizeScreen = SummarizeScreenType::TapToContinue;
  LocalizedString CustomButtonText;
  bool SkipCardReveal = false;  // only prizes with a ceremony are shown one by one
  bool KeepSummaryCardSize = false;

  // Filled for bags that show each draw.
  std::vector<int32_t> SeparateSoftCurrencyDraws, SeparateHardCurrencyDraws;
  std::vector<metagame::SkinFallbackDraw> SkinFallbackDraws;
};

// The parts of the film, which is the bag's animation.
enum class BagSection : uint8_t { Falling, ClosedIdle, Open, OpenIdle, MoreCards, EmptyIdle };

// The visual side of opening a bag. BagReveal drives it; it keeps track of the card on display.
class IBagScene {
 public:
  virtual ~IBagScene() = default;

  virtual void Play(BagSection section) = 0;  // from its beginning
  virtual void SetRemainingCards(size_t amount) = 0;
  virtual bool HasBag() const = 0;  // without a bag, nothing shows between two cards

  virtual void SpawnCard(const BagItemPrizeData& prize,
                         bool force) = 0;  // force: skip the flight out of the bag
  virtual void ForceShowCard() = 0;
  // The next step of showing what wildcards above their cap became. Returns false if the card has no such
  // step left.
  virtual bool TryAdvanceCapReveal() = 0;
  virtual void DismissCard() = 0;
  virtual bool IsAnimating() const = 0;
  virtual bool IsNewCard() const = 0;      // a ceremony is on display; it can't be skipped
  virtual bool NoCardShowing() const = 0;  // not even one that is fading out

  // ShowPrizeReroll and ShowPrizeSummary wait until the last card has gone.
  virtual void ShowPrizeReroll(std::span<const BagItemPrizeData> cards, int32_t left) = 0;
  virtual void ShowPrizeSummary(std::span<const BagItemPrizeData> cards) = 0;
  virtual void RerollCard(const std::string& itemId,
                          int32_t left) = 0;  // the card burns while the back end draws another
  virtual void RestoreRerollCard(int32_t left) = 0;
  virtual void HidePrizeReroll() = 0;
  virtual void CloseSummary() = 0;
};

// Decides what a tap does while a bag is opened. Each prize is revealed once: titles, coins and gems, then
// cards; bags that show each draw begin with the cards. Then come rerolls and a summary.
class BagReveal {
 public:
  enum class State : uint8_t {
    Prepare,
    ClosedIdle,
    Open,
    OpenIdle,
    MoreCards,
    Empty,
    Reroll,
    Summarize,
    Closed
  };

  explicit BagReveal(IBagScene& scene) : _scene(scene) {}

  void ShowPrize(BagPrizes prizes);
  void SetupRerollsLeft(int32_t rerollsLeft) { _rerollsLeft = rerollsLeft; }
  void NextReward();  // called for each tap

  // The film
  void CheckStateChange();  // called at the end of a section
  void OnPrizeShown();      // called when a prize leaves the bag

  // Rerolls. The player chooses a card, which burns while the back end draws another.
  void RerollItem(const std::string& itemId);
  void OnCardBurnt();
  void UpdateRerolledCard(BagItemPrizeData newCard);
  void OnRerollRefused();
  void RerollCompleted();  // the player keeps the cards shown

  State CurrentState() const { return _state; }

 private:
  void Plan(const BagPrizes& prizes);
  void AddToSummary(const BagItemPrizeData& prize);
  void Reveal(bool force);
  void Rest();
  void Pull(BagSection section);
  void OfferReroll();
  void Summarize();
  void ShowRerolledCard();

  IBagScene& _scene;
  State _state = State::Prepare;
  bool _hasPrizes = false, _revealsEachDraw = false;
  bool _isOpening = false;             // the next prize is on its way
  std::deque<BagItemPrizeData> _next;  // still in the bag
  std::vector<BagItemPrizeData> _summary, _items;

  int32_t _rerollsLeft = 0;
  bool _isChoosing = false, _isBurnt = false;
  std::string _rerollingItem;  // empty: none
  std::optional<BagItemPrizeData> _rerolled;
};

}  // namespace ui
