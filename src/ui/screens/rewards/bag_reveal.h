#pragma once

#include "metagame/model/rewards/bag_prize.h"
#include "ui/screens/rewards/bag_item_prize_data.h"

namespace ui {

enum class SummarizeScreenType : uint8_t { TapToContinue, CustomButton };

// All that a bag brings out.
struct BagPrizes {
  int32_t SoftCurrency = 0, HardCurrency = 0;
  std::vector<BagItemPrizeData> Cards;  // in the order in which they show
  SummarizeScreenType SummarizeScreen = SummarizeScreenType::TapToContinue;
  LocalizedString CustomButtonText;
  bool SkipCardReveal = false;  // only new ones are shown one by one
  bool KeepSummaryCardSize = false;

  // Some bags show each draw.
  std::vector<int32_t> SeparateSoftCurrencyDraws, SeparateHardCurrencyDraws;
  std::vector<metagame::SkinFallbackDraw> SkinFallbackDraws;
};

// The parts of the bag's film.
enum class BagSection : uint8_t { Falling, ClosedIdle, Open, OpenIdle, MoreCards, EmptyIdle };

// What is seen of an opening. It does as BagReveal says, and knows the card that is out.
class IBagScene {
 public:
  virtual ~IBagScene() = default;

  virtual void Play(BagSection section) = 0;  // from its beginning
  virtual void SetRemainingCards(size_t amount) = 0;
  virtual bool HasBag() const = 0;  // else nothing is seen between two cards

  virtual void SpawnCard(const BagItemPrizeData& prize,
                         bool force) = 0;  // force: without its way out of the bag
  virtual void ForceShowCard() = 0;
  virtual bool TryAdvanceCapReveal() = 0;  // true: the card had something more to show
  virtual void DismissCard() = 0;
  virtual bool IsAnimating() const = 0;
  virtual bool IsNewCard() const = 0;      // a ceremony, which nobody cuts short
  virtual bool NoCardShowing() const = 0;  // also none that fades

  // Once the card has gone.
  virtual void ShowPrizeReroll(std::span<const BagItemPrizeData> cards, int32_t left) = 0;
  virtual void ShowPrizeSummary(std::span<const BagItemPrizeData> cards) = 0;
  virtual void RerollCard(const std::string& itemId,
                          int32_t left) = 0;  // it burns while the back end is asked
  virtual void RestoreRerollCard(int32_t left) = 0;
  virtual void HidePrizeReroll() = 0;
  virtual void CloseSummary() = 0;
};

// Decides what a tap does while a bag is opened. Each prize comes out once: coins and gems first, then cards;
// or, where the bag shows its draws, cards first. Then cards may be drawn anew, and a summary shows all of them.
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
  void NextReward();  // a tap

  // The film
  void CheckStateChange();  // a section has ended
  void OnPrizeShown();      // something leaves the bag

  // Cards drawn anew. The player chooses one, which burns while the back end answers.
  void RerollItem(const std::string& itemId);
  void OnCardBurnt();
  void UpdateRerolledCard(BagItemPrizeData newCard);
  void OnRerollRefused();
  void RerollCompleted();  // he keeps what he has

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
