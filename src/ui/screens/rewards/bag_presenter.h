#pragma once

#include "engine/core/routine.h"
#include "ui/screens/rewards/bag_reveal.h"
#include "ui/theme/widgets.h"

namespace animation {
class Timeline;
struct TimelineAsset;
}  // namespace animation
namespace assets {
struct BagFilm;
struct MetagameBagAssets;
}  // namespace assets

namespace ui {

class BagModel;
class CardAnimationTweener;
class PrizeReroll;
class PrizeSummary;
class StageView;
class UnlockCeremony;

// Shows the opening of a bag: it falls, opens, and its prizes come out one by one, as BagReveal decides.
// Fills its parent, and is destroyed with it.
//
//   BagPresenter& bag = BagPresenter::Create(view, services, "gold");
//   bag.ShowBag();          // the bag stays closed until it has prizes
//   bag.ShowPrize(prizes);  // raises `Dismissed` once the player has seen them all
class BagPresenter final : public core::Behaviour, private IBagScene {
 public:
  static BagPresenter& Create(theme::Parent parent, const Services& services, std::string_view assetBagType);

  // Raised when a card is to be rerolled. The handler asks the back end, then calls one of the methods below.
  core::Event<const std::string&> RerollItem;
  void UpdateRerolledCard(BagItemPrizeData newCard) { _reveal.UpdateRerolledCard(std::move(newCard)); }
  void OnRerollRefused() { _reveal.OnRerollRefused(); }

  core::Event<> Dismissed;

  void ShowBag();
  void PrepareShowWithoutBag();  // prizes rise from below; until then, a waiting animation shows

  void SetupRerollsLeft(int32_t rerollsLeft);
  void SetupLeaguePerk(const LocalizedString& perk);
  void ShowPrize(BagPrizes prizes);
  void StartRewardsAnimation() { NextReward(); }  // in place of the first tap
  void NextReward();

  BagReveal::State State() const { return _reveal.CurrentState(); }

 protected:
  void Update() override;
  void OnDestroy() override;

 private:
  void Build(std::string_view assetBagType);
  void BuildBag(theme::Parent body, const std::shared_ptr<const assets::MetagameBagAssets>& assets);
  void BuildLabels(theme::Parent body);
  void BuildWaiting();
  std::shared_ptr<const animation::TimelineAsset> CreateTimeline();
  void Begin();
  void SetBagVisible(bool visible);
  core::Routine ShowOnceCardHasGone(bool hidesBag, std::function<void()> show);
  void MoveBag(float scale, float ground);
  bool HasCeremony() const { return _ceremonies->Children().Count() > 0; }  // also one that is fading
  void LightPrizes(core::Vector2 middle);                                   // `middle`: of the prizes' cards
  void ShowBeam(float from, float to, float width);
  void OnCardClicked(const std::string& itemId) { _reveal.RerollItem(itemId); }
  void OnCardBurnt() { _reveal.OnCardBurnt(); }
  void OnSkipReroll() { _reveal.RerollCompleted(); }

  void Play(BagSection section) override;
  void SetRemainingCards(size_t amount) override;
  void SpawnCard(const BagItemPrizeData& prize, bool force) override;
  void ForceShowCard() override;
  bool TryAdvanceCapReveal() override;
  void DismissCard() override;
  bool IsAnimating() const override;
  bool IsNewCard() const override { return _ceremony != nullptr; }
  bool HasBag() const override { return !_withoutBag; }
  bool NoCardShowing() const override { return _cards->Children().Count() == 0 && !HasCeremony(); }
  void ShowPrizeReroll(std::span<const BagItemPrizeData> cards, int32_t left) override;
  void RerollCard(const std::string& itemId, int32_t left) override;
  void RestoreRerollCard(int32_t left) override;
  void HidePrizeReroll() override;
  void ShowPrizeSummary(std::span<const BagItemPrizeData> cards) override;
  void CloseSummary() override;

  Services _services;
  std::shared_ptr<MetagameAudioCollection> _audioPlayer;
  BagTypeSwitch _bagType = BagTypeSwitch::Common;
  BagReveal _reveal{*this};
  bool _withoutBag = false, _keepSummaryCardSize = false;
  bool _hasCelebrated = false;  // a ceremony was shown; later ones are brief
  std::optional<LocalizedString> _customButtonText;
  int32_t _totalRerolls = 0;

  std::shared_ptr<const assets::BagFilm> _film;
  core::Ref<animation::Timeline> _director;
  core::Ref<RectTransform> _bag;  // with its shadow and light
  core::Ref<StageView> _stage;
  core::Ref<BagModel> _bagModel;
  core::Ref<Image> _bagRays, _beam, _bagShadow, _bagLight, _glow, _backgroundMask, _panelLeaguePerk,
      _panelCardCount;
  core::Ref<Text> _labelLeaguePerk, _labelCardCount, _labelBagName, _tapIndicator;
  core::Ref<RectTransform> _cards, _ceremonies, _waiting;
  core::Ref<Button> _bagNextButton;
  core::Ref<PrizeSummary> _prizeSummary;
  core::Ref<PrizeReroll> _prizeReroll;

  core::Ref<CardAnimationTweener> _card;  // null as soon as it is dismissed, although it then fades
  core::Ref<UnlockCeremony> _ceremony;    // likewise
  float _secondsSinceTap = 0;
};

}  // namespace ui
