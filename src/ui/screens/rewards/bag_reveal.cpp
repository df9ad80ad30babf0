/*
 * Turns taps into the steps of opening a bag. Plan sorts the prizes into three lists: those still
 * to be revealed, those for the summary and those that may be rerolled. A tap enters NextReward,
 * which calls Pull to start a section of the film; Reveal then takes the prize out when the film
 * reports it, at the next tap, or at once for a ceremony. After the last prize, taps lead to
 * rerolls while some are left, then to the summary and the end.
 */
#include "ui/screens/rewards/bag_reveal.h"

#include "ui/kit/localization/localizer.h"

namespace ui {

void BagReveal::ShowPrize(BagPrizes prizes) {
  Plan(prizes);
  _hasPrizes = true;
  _state = State::Prepare;  // the film goes on: a bag that has landed doesn't fall again
  if (_scene.HasBag()) _scene.SetRemainingCards(_next.size());  // otherwise the first card comes at once
}

void BagReveal::Plan(const BagPrizes& prizes) {
  _next.clear();
  _summary.clear();
  _items.clear();
  _revealsEachDraw = !prizes.SkipCardReveal &&
                     (!prizes.SeparateSoftCurrencyDraws.empty() || !prizes.SeparateHardCurrencyDraws.empty());

  std::vector<BagItemPrizeData> currencies;
  // Draws replace the total: 100 coins with draws of 40, 0 and 60 make two cards, 40 and 60. The
  // total counts only if there are no draws.
  const auto addCurrency = [&](int32_t total, std::span<const int32_t> draws, auto make) {
    if (draws.empty() && total > 0) currencies.push_back(make(total));
    for (const int32_t draw : draws)
      if (draw > 0) currencies.push_back(make(draw));
  };
  addCurrency(prizes.SoftCurrency, prizes.SeparateSoftCurrencyDraws,
              [](int32_t coins) { return PrizeDataFactory::CreateCoinPrizeData(coins); });
  addCurrency(prizes.HardCurrency, prizes.SeparateHardCurrencyDraws, PrizeDataFactory::CreateGemPrizeData);
  for (const metagame::SkinFallbackDraw& draw : prizes.SkinFallbackDraws)
    if (draw.CoinAmount > 0)
      currencies.push_back(
          PrizeDataFactory::CreateCoinPrizeData(draw.CoinAmount, "tower_of_fortune_converting_to_coins"));

  std::vector<BagItemPrizeData> all = prizes.Cards;
  if (_revealsEachDraw) {
    // New cards move to the front in their old order, so A, B (new), C, D (new) and coins become
    // B, D, A, C, coins.
    std::ranges::stable_partition(all, &BagItemPrizeData::IsNewCard);
    std::ranges::move(currencies, std::back_inserter(all));
  } else {
    const auto afterTitles = std::ranges::find_if(
        all, [](const BagItemPrizeData& prize) { return prize.PrizeType != PrizeTypeEnum::Title; });
    all.insert(afterTitles, currencies.begin(), currencies.end());
  }
  for (const BagItemPrizeData& prize : all) {
    if (prize.IsItem()) _items.push_back(prize);
    AddToSummary(prize);
    if (!prizes.SkipCardReveal || prize.IsUnlockReveal()) _next.push_back(prize);
  }
}

// All coins are added up on one card, unless the bag shows each draw or the card says where they come from.
void BagReveal::AddToSummary(const BagItemPrizeData& prize) {
  // The summary lists what a prize above its cap became, not the prize itself. This calls itself,
  // as the new card may have a cap of its own.
  if (prize.Cap && prize.Cap->ConvertedCardPrize) return AddToSummary(*prize.Cap->ConvertedCardPrize);
  if (prize.Cap && prize.Cap->ConvertedGoldAmount > 0)
    return AddToSummary(PrizeDataFactory::CreateCoinPrizeData(prize.Cap->ConvertedGoldAmount));
  const auto areCoins = [name = Localizer::Localize("prize_coins")](const BagItemPrizeData& other) {
    return other.ItemID == metagame::RewardIds::kSoftCurrencyRewardId && other.Name == name;
  };
  const auto coins = std::ranges::find_if(_summary, areCoins);
  if (_revealsEachDraw || !areCoins(prize) || coins == _summary.end()) return _summary.push_back(prize);
  *coins = PrizeDataFactory::CreateCoinPrizeData(coins->Quantity + prize.Quantity);
}

void BagReveal::NextReward() {
  if (!_hasPrizes || _isChoosing || _state == State::Closed) return;
  // The tap came before the prize left the bag. Reveal clears the flag, so OnPrizeShown won't take
  // out a second one.
  if (_isOpening) {
    Reveal(true);
    return Rest();
  }
  if (_scene.IsAnimating()) {
    if (_scene.IsNewCard()) return;
    _scene.ForceShowCard();
    return Rest();
  }
  if (_scene.TryAdvanceCapReveal()) return;
  // Read before DismissCard, since BagPresenter forgets its ceremony as soon as that is dismissed.
  const bool wasNew = _scene.IsNewCard();
  if (_state != State::Summarize) _scene.DismissCard();
  switch (_state) {
    case State::Prepare:
    case State::ClosedIdle:
    case State::Open:
      if (_next.empty()) return Summarize();
      // With a bag, the tap that ends a ceremony only brings the bag back to rest; the next one
      // pulls a prize.
      if (wasNew && _scene.HasBag()) return Rest();
      _state = State::Open;
      return Pull(BagSection::Open);
    case State::OpenIdle:
    case State::MoreCards:
      if (wasNew && _scene.HasBag()) return Rest();
      _state = State::MoreCards;
      return Pull(BagSection::MoreCards);
    case State::Empty:
    // With two rerolls and at least one item, the offer comes up to twice: after a reroll, the tap
    // on its new card returns here.
    case State::Reroll: return _rerollsLeft > 0 && !_items.empty() ? OfferReroll() : Summarize();
    case State::Summarize:
      if (!_scene.NoCardShowing()) return;
      _state = State::Closed;
      return _scene.CloseSummary();
    case State::Closed: return;
  }
}

// A prize with a ceremony doesn't wait for the bag's animation: the ceremony begins at once.
void BagReveal::Pull(BagSection section) {
  _isOpening = true;
  _scene.Play(section);
  // Reveal takes the rerolled prize before the front of `_next`, so this test must look in the
  // same order. One of them must be there.
  if ((_rerolled ? *_rerolled : _next.front()).IsUnlockReveal()) Reveal(false);
}

void BagReveal::Reveal(bool force) {
  _isOpening = false;
  if (const auto rerolled = std::exchange(_rerolled, std::nullopt)) return _scene.SpawnCard(*rerolled, force);
  const BagItemPrizeData prize = std::move(_next.front());
  _next.pop_front();
  if (_next.empty()) _state = State::Empty;
  _scene.SetRemainingCards(_next.size());
  _scene.SpawnCard(prize, force);
}

void BagReveal::Rest() {
  // Relies on the order of State: those before Empty become OpenIdle, the others stay and get the
  // empty bag's section.
  if (_state < State::Empty) _state = State::OpenIdle;
  CheckStateChange();
}

void BagReveal::CheckStateChange() {
  switch (_state) {
    case State::Prepare: _state = State::ClosedIdle; [[fallthrough]];
    case State::ClosedIdle: return _scene.Play(BagSection::ClosedIdle);
    case State::Open:
    case State::MoreCards: _state = State::OpenIdle; [[fallthrough]];
    case State::OpenIdle: return _scene.Play(BagSection::OpenIdle);
    default: return _scene.Play(BagSection::EmptyIdle);
  }
}

void BagReveal::OnPrizeShown() {
  if (_isOpening) Reveal(false);
}

void BagReveal::OfferReroll() {
  _state = State::Reroll;
  _isChoosing = true;
  _scene.ShowPrizeReroll(_items, _rerollsLeft);
}

void BagReveal::Summarize() {
  _state = State::Summarize;
  _scene.SetRemainingCards(0);
  _scene.Play(BagSection::EmptyIdle);
  _scene.ShowPrizeSummary(_summary);
}

void BagReveal::RerollItem(const std::string& itemId) {
  if (!_isChoosing || !_rerollingItem.empty() || _rerollsLeft < 1) return;
  _rerollingItem = itemId;
  _isBurnt = false;
  // The count drops before the back end answers, and a refusal gives it back: 2, 1, then 2 again.
  _scene.RerollCard(itemId, --_rerollsLeft);
}

void BagReveal::OnCardBurnt() {
  _isBurnt = true;
  ShowRerolledCard();
}

void BagReveal::UpdateRerolledCard(BagItemPrizeData newCard) {
  if (_rerollingItem.empty()) return;
  for (auto* cards : {&_items, &_summary}) {
    // Replaces the card in place, so both lists keep their order. `_summary` may have no match, as
    // it holds what a capped prize became.
    const auto old = std::ranges::find(*cards, _rerollingItem, &BagItemPrizeData::ItemID);
    if (old != cards->end()) *old = newCard;
  }
  _rerolled = std::move(newCard);
  ShowRerolledCard();
}

void BagReveal::ShowRerolledCard() {
  // The burning and the answer may end in either order; the later of the two gets past this line.
  if (!_isBurnt || !_rerolled) return;
  _rerollingItem.clear();
  _isChoosing = false;
  _scene.HidePrizeReroll();
  Pull(BagSection::MoreCards);
}

void BagReveal::OnRerollRefused() {
  if (_rerollingItem.empty()) return;
  _rerollingItem.clear();
  _scene.RestoreRerollCard(++_rerollsLeft);
}

void BagReveal::RerollCompleted() {
  if (!_isChoosing || !_rerollingItem.empty()) return;
  _isChoosing = false;
  _scene.HidePrizeReroll();
  Summarize();
}

}  // namespace ui
