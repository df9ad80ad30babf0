#pragma once

#include "metagame/inventory/card_trade_cache.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/rewards/bag_reveal.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class BagModel;
class CardView;
class Group;
class StageView;

// One of the cards that a trade offers. Currencies are shown as cards, too.
struct PrismBagCardOption {
  std::string Id;  // the option's id, not the item's
  BagItemPrizeData PrizeData;
};

// The card of an option, with a button that takes it once it is selected.
class PrismBagCardSelectView : public core::Behaviour {
 public:
  static PrismBagCardSelectView& Create(theme::Parent parent, core::Vector2 at,
                                        const PrismBagCardOption& option);

  core::Event<const std::string&> Selected, DetailsClicked;  // the option's id; the item's id
  core::Event<> Confirmed;

  void SetSelected(std::string_view selectedId);  // the selected option's id; empty: none is selected
  void ShowAsSummary();                           // shows the chosen card large, without buttons

 private:
  void OnInfoClicked() { DetailsClicked(_option.PrizeData.ItemID); }

  PrismBagCardOption _option;
  core::Ref<CardView> _card;
  core::Ref<Image> _selectedOverlay, _darkOverlay;
  core::Ref<AnimatedButton> _confirmButton, _infoButton;
};

class PrismBagOpenView : public CanvasView {
 public:
  static PrismBagOpenView& Create(const Services& services, const BagItemPrizeData& resource,
                                  std::vector<PrismBagCardOption> options);

  // SelectionConfirmed passes the option's id, DetailsClicked the item's id. Only strings have details.
  core::Event<const std::string&> SelectionConfirmed, DetailsClicked;
  core::Event<> Finished;

  void Show();
  void OnTap();  // anywhere but on a card
  void SelectCard(const std::string& id);
  void OnConfirmSelectionSuccess();
  void OnConfirmSelectionFail(const LocalizedString& error);  // the player may choose again

 protected:
  void Update() override;

 private:
  enum class Stage : uint8_t { Shown, Opening, Choosing, Confirming, Summary };
  void Build(const BagItemPrizeData& resource);
  void Play(BagSection section);
  void OpenBag();
  void RevealCards();
  void OnConfirmSelection();

  Services _services;
  std::vector<PrismBagCardOption> _options;
  std::vector<core::Ref<PrismBagCardSelectView>> _cards;
  Stage _stage = Stage::Shown;
  std::string _selected;  // an option's id

  BagSection _section = BagSection::Falling;
  float _sectionTime = 0, _stageTime = 0;
  core::Ref<StageView> _bagStage;
  core::Ref<BagModel> _bag;
  core::Ref<RectTransform> _body, _offers, _loadingOverlay;
  core::Ref<CardView> _resourceCard;
  core::Ref<Image> _trail;
  core::Ref<Text> _chooseYourCardText, _tapIndicator, _errorMessage;
  core::Ref<Group> _errorMessageCanvas;
};

// What the player gives away, and what they can choose from in return.
struct PrismBagTrade {
  std::string ResourceId;  // the card given away; if wildcards pay instead, only its rarity matters
  int32_t ResourceQuantity = 0;
  std::string WildcardBoosterId;  // empty: the player pays with the card itself
  std::vector<metagame::PlayerMaxedCardTradeOption> Options;
};

// Shows a trade as a bag: the player gives something away and takes one of the cards inside. The creator
// sends the trade when an option is selected, then reports how that went by one of the OnConfirmation
// methods.
class PrismBagOpenViewController : public ViewControllerImplementation<PrismBagOpenView> {
 public:
  PrismBagOpenViewController(const Services& services, const PrismBagTrade& trade);

  core::Event<const std::string&> OptionSelected;  // by its id
  core::Event<> Finished;  // the player has seen the new card, and the screen has closed

  void OnConfirmationSuccess() { TView().OnConfirmSelectionSuccess(); }
  void OnConfirmationFail(std::string_view code);
  void OnConfirmationExpired() { SelfDismiss(); }  // the trade is over

 protected:
  void Present() override;

 private:
  void OnSelectionConfirmed(const std::string& id) { OptionSelected(id); }
  void OnDetailsClicked(const std::string& itemId);
  void OnFinished();

  const Services _services;
};

std::shared_ptr<PrismBagOpenViewController> CreatePrismBagOpenViewController(const Services& services,
                                                                             const PrismBagTrade& trade);

}  // namespace ui
