/*
 * Runs the screen on which a player gives away a card or wildcards and takes one of up to three
 * offers out of a bag. The controller turns the trade into prize data, creates the view and passes
 * its events on. In the view, a tap opens the bag, another tap or the clock brings out the offers,
 * a confirmation waits for the caller's answer, and the chosen card then stays until a tap ends
 * the screen. _stage decides what a tap does, while _section drives the bag's animation; each has
 * its own clock. A refused confirmation leads back to choosing.
 */
#include "ui/screens/rewards/prism_bag.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "liveops/api/liveops_tools.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/loading_circle.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/rewards/bag_model.h"
#include "ui/screens/rewards/bags/bag_shapes.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/screens/rewards/prize_card.h"
#include "ui/screens/rewards/stage_view.h"

namespace ui {

using core::Vector2;
using core::Vector3;
using metagame::ItemRarity;
using metagame::PlayerMaxedCardTradeOptionType;

namespace {

// In seconds. kCardsAt is shorter than kOpens, so the offers come out while the bag is still
// opening, and RevealCards cuts the rest of that section short. kSummary is both the length of the
// chosen card's move and the time during which OnTap ignores taps after it starts.
constexpr float kFalls = 1.5f, kOpens = 2, kCardsAt = 1.8f, kSummary = 0.6f, kIdles = 2;
constexpr Vector2 kCard{350, 468};
constexpr theme::Tone kPrism{theme::Rgb(0xF3B8FF), theme::Rgb(0x8C4BF2), theme::Rgb(0x3D189A),
                             theme::Rgb(0x1A0F5C)};

// The places of one to three offers. Three are arranged as one above two.
std::vector<Vector2> PlacesOf(size_t offers) {
  if (offers == 1) return {{0, 430}};
  if (offers == 2) return {{-220, 430}, {220, 430}};
  // Leaves room for the button under the upper card: it is centred 320 below the card's middle, at
  // 425, and ends at 367, while the lower cards reach up to 319. More than three offers get no
  // place, and RevealCards leaves them out.
  return {{0, 745}, {-220, 85}, {220, 85}};
}

RevealCardSwitch CardRarityToRevealType(const BagItemPrizeData& prize) {
  if (prize.ItemID == metagame::RewardIds::kHardCurrencyRewardId) return RevealCardSwitch::Epic;
  switch (prize.Rarity) {
    case ItemRarity::RARE: return RevealCardSwitch::Rare;
    case ItemRarity::EPIC: return RevealCardSwitch::Epic;
    case ItemRarity::UNIQUE: return RevealCardSwitch::Character;
    default: return RevealCardSwitch::Common;
  }
}

}  // namespace

// An offer

PrismBagCardSelectView& PrismBagCardSelectView::Create(theme::Parent parent, Vector2 at,
                                                       const PrismBagCardOption& option) {
  RectTransform& rect = RectTransform::Create("PrismBagCardSelectView", &parent.transform);
  auto& view = theme::Place(rect.GetObject().Add<PrismBagCardSelectView>(), at, kCard);
  view._option = option;
  view._selectedOverlay =
      &theme::Place(theme::CreatePanel(rect, {}, Surface(theme::Tone::Gold.light, 46).Shadow(40, 0)), {},
                    kCard + Vector2{26, 26});
  view._card = &CreatePrizeCard(rect, kCard, option.PrizeData, PrizeCardPlace::Summary);
  view._card->SetupClickCallback(
      [self = core::Ref<PrismBagCardSelectView>(&view)] { self->Selected(self->_option.Id); });
  view._darkOverlay =
      &theme::Place(theme::CreatePanel(rect, {}, Surface(theme::Shade.WithAlpha(0.6f), 36)), {}, kCard);
  // The overlay darkens the offers that aren't selected. It has to let touches through to the
  // card, because the player switches to another offer by tapping it.
  view._darkOverlay->takesTouches = false;
  view._confirmButton = &CreateTextButton(rect, "Confirm", "card_trade_take", theme::ButtonStyle::Green);
  theme::Place(*view._confirmButton, {0, -kCard.y / 2 - 86}, {350, 116});
  view._confirmButton->Clicked.Add<&PrismBagCardSelectView::Confirmed>(&view);
  view._infoButton = &theme::CreateIconButton<AnimatedButton>(rect, "info");
  theme::Place(*view._infoButton, kCard / 2 - Vector2{22, 22}, {84, 84});
  view._infoButton->Clicked.Add<&PrismBagCardSelectView::OnInfoClicked>(&view);
  view.SetSelected("");
  return view;
}

// Tells three states apart. With an empty id the card is plain, and a string has its info button.
// With this option's id, the gold frame and the confirm button appear, plus the info button for a
// string. With another id, the card is dark and has neither button. An option's own id must not be
// empty, or it would count as selected while nothing is.
void PrismBagCardSelectView::SetSelected(std::string_view selectedId) {
  const bool isSelected = selectedId == _option.Id,
             isString = _option.PrizeData.PrizeType == PrizeTypeEnum::String;
  _selectedOverlay->GetObject().SetActive(isSelected);
  _confirmButton->GetObject().SetActive(isSelected);
  _darkOverlay->GetObject().SetActive(!isSelected && !selectedId.empty());
  _infoButton->GetObject().SetActive(isString && (isSelected || selectedId.empty()));
}

void PrismBagCardSelectView::ShowAsSummary() {
  for (core::Behaviour* part :
       {static_cast<core::Behaviour*>(_confirmButton.Get()), static_cast<core::Behaviour*>(_infoButton.Get()),
        static_cast<core::Behaviour*>(_darkOverlay.Get())})
    part->GetObject().SetActive(false);
  _card->SetupClickCallback(nullptr);
  core::TweenLocalScale(GetTransform(), Vector3::One * 1.5f, kSummary).Eased(core::Ease::OutBack);
  // Read once, before the tween moves the card, as each step is measured from this start: an offer
  // at {-220, 85} is at {-110, 257.5} when progress is 0.5.
  const Vector2 from = theme::RectOf(*this).Offset();
  core::Tween::Run(*this, kSummary, [self = core::Ref<PrismBagCardSelectView>(this), from](float progress) {
    theme::RectOf(*self).SetOffset(from + (Vector2{0, 430} - from) * progress);
  }).Eased(core::Ease::OutQuad);
}

// The bag

PrismBagOpenView& PrismBagOpenView::Create(const Services& services, const BagItemPrizeData& resource,
                                           std::vector<PrismBagCardOption> options) {
  auto& view = ui::Canvas::Create("PrismBagOpenView").GetObject().Add<PrismBagOpenView>();
  view._services = services;
  view._options = std::move(options);
  view.Build(resource);
  return view;
}

void PrismBagOpenView::Build(const BagItemPrizeData& resource) {
  theme::CreateBackground(*this, Surface(Fill(kPrism.dark, kPrism.line)));
  CreateTouchButton(*this).Clicked.Add<&PrismBagOpenView::OnTap>(this);

  _body = &FittedBody::Create(*this);
  theme::Place(CreateTurningRays(*_body, 2400, kPrism.light.WithAlpha(0.16f)), {0, 300}, {2400, 2400});
  _bagStage = &StageView::Create(*_body);
  _bag = &BagModel::Create(*_bagStage, bags::MakePrismBag());

  _offers = &RectTransform::Create("Offers", _body.Get());
  _offers->Fill();
  _resourceCard = &CreatePrizeCard(*_body, kCard, resource, PrizeCardPlace::Summary);
  // The same {0, 430} is where the flight in OpenBag starts, where a single offer lies and where
  // the chosen card ends up, so these places have to change together.
  theme::Place(*_resourceCard, {0, 430}, kCard);
  _trail = &theme::Place(theme::CreateIcon(*_body, "glow"), {0, 430}, {420, 420});
  _trail->color = PrizeTone(resource).light.WithAlpha(0);

  const auto label = [&](const theme::Lettering& lettering, Vector2 at) {
    Text* const text = &theme::CreateText(*_body, "", lettering);
    theme::Place(*text, at, {1040, 130});
    text->GetObject().SetActive(false);
    return text;
  };
  _chooseYourCardText = label(theme::GoldTitle(92), {0, 1070});
  Localizer::ApplyLocalization(_chooseYourCardText.Get(), "card_trade_choose");
  _tapIndicator = label(theme::Strong(core::Color::White, 50), {0, -1052});
  Localizer::ApplyLocalization(_tapIndicator.Get(), "bag_tap_to_open");

  Image& error = theme::Place(theme::CreatePanel(*_body, {}, theme::DarkPanel), {0, -930}, {1005, 170});
  // The panel stays active even while it is transparent, so it must not catch taps meant for what
  // lies around it.
  error.takesTouches = false;
  _errorMessageCanvas = &error.GetObject().Add<Group>();
  _errorMessageCanvas->alpha = 0;
  _errorMessage = &theme::CreateText(error, "", theme::Strong(core::Color::White, 46).Wrapped());
  _errorMessage->GetRect().Fill(30, 10, 30, 10);

  Image& loading = theme::CreatePanel(*this, {}, Surface(theme::Shade.WithAlpha(0.45f)));
  loading.GetRect().Fill();
  LoadingCircle::Create(loading.GetTransform());
  _loadingOverlay = &loading.GetRect();
  _loadingOverlay->GetObject().SetActive(false);
}

// Restarts the clock even if the section stays the same, which is how Update repeats an idle
// section.
void PrismBagOpenView::Play(BagSection section) {
  _section = section;
  _sectionTime = 0;
}

void PrismBagOpenView::Update() {
  const float length = _section == BagSection::Falling ? kFalls
                       : _section == BagSection::Open  ? kOpens
                                                       : kIdles;
  _sectionTime += core::Time::Delta();
  _stageTime += core::Time::Delta();
  _bag->Pose(_section, core::Clamp01(_sectionTime / length));
  if (_stage == Stage::Opening && _stageTime >= kCardsAt) RevealCards();
  if (_sectionTime >= length)
    Play(_section == BagSection::Falling ? BagSection::ClosedIdle
         : _section == BagSection::Open  ? BagSection::OpenIdle
                                         : _section);
  constexpr float patience = kFalls + 2;
  _tapIndicator->GetObject().SetActive(_stage == Stage::Shown && _stageTime >= patience);
}

void PrismBagOpenView::Show() {
  if (_stage != Stage::Shown) return;  // shown again, after a screen on top has closed
  _services->MetagameAudio->PlayMaxedOutShowBag();
  Play(BagSection::Falling);
}

void PrismBagOpenView::OnTap() {
  switch (_stage) {
    case Stage::Shown: return OpenBag();
    case Stage::Opening: return RevealCards();
    case Stage::Choosing: return SelectCard("");
    case Stage::Confirming: return;
    case Stage::Summary:
      if (_stageTime >= kSummary) Finished();
  }
}

void PrismBagOpenView::OpenBag() {
  _stage = Stage::Opening;
  _stageTime = 0;
  _services->MetagameAudio->StopMaxedOutShowBag();
  _services->MetagameAudio->PlayBagOpening(BagTypeSwitch::King, OpeningTypeSwitch::Long);
  Play(BagSection::Open);
  // The traded card turns into light and flies into the bag.
  const Vector2 opening = _bagStage->PlaceOf(_bag->Opening());
  // Squaring progress makes the flight start slowly. The card has shrunk to nothing at 0.625 (1 /
  // 1.6). The glow reaches full strength at a third, holds it until 0.8 and is gone at 1, so the
  // card vanishes while the glow is brightest.
  core::Tween::Run(*_resourceCard, 0.7f, [card = _resourceCard, trail = _trail, opening](float progress) {
    const Vector2 at = Vector2{0, 430} + (opening - Vector2{0, 430}) * progress * progress;
    card->GetTransform().SetLocalScale(Vector3::One * std::max(0.f, 1 - 1.6f * progress));
    for (core::Behaviour* part :
         {static_cast<core::Behaviour*>(card.Get()), static_cast<core::Behaviour*>(trail.Get())})
      theme::RectOf(*part).SetOffset(at);
    trail->color.a = std::min(1.f, 3 * progress) * (1 - std::max(0.f, progress - 0.8f) * 5);
  }).Eased(core::Ease::Linear);
}

// Called by Update after 1.8 seconds, or earlier by OnTap. Both do so only in the Opening stage,
// so leaving that stage keeps the cards from being created twice.
void PrismBagOpenView::RevealCards() {
  _stage = Stage::Choosing;
  // A tap can come within the 0.7 seconds of the flight, so the tween is stopped before its card
  // is hidden.
  core::Tween::KillAll(*_resourceCard);
  _resourceCard->GetObject().SetActive(false);
  _trail->GetObject().SetActive(false);
  _services->MetagameAudio->StopBagOpening();
  if (_section != BagSection::OpenIdle) Play(BagSection::OpenIdle);
  _chooseYourCardText->GetObject().SetActive(true);
  const std::vector<Vector2> places = PlacesOf(_options.size());
  const Vector2 opening = _bagStage->PlaceOf(_bag->Opening());
  // Fills _cards in the order of _options; OnConfirmSelectionSuccess relies on equal indices in
  // both.
  for (size_t i = 0; i < std::min(_options.size(), places.size()); ++i) {
    auto& card = PrismBagCardSelectView::Create(*_offers, places[i], _options[i]);
    card.Selected.Add<&PrismBagOpenView::SelectCard>(this);
    card.Confirmed.Add<&PrismBagOpenView::OnConfirmSelection>(this);
    card.DetailsClicked.Add<&PrismBagOpenView::DetailsClicked>(this);
    _cards.push_back(&card);
    core::Tween::Run(
        card, 0.45f,
        [view = core::Ref<PrismBagCardSelectView>(&card), opening, to = places[i]](float progress) {
          view->GetTransform().SetLocalScale(Vector3::One * progress);
          theme::RectOf(*view).SetOffset(opening + (to - opening) * progress);
        })
        .Eased(core::Ease::OutBack)
        .Delayed(0.08f * float(i));
    // Hides the card until its delayed tween begins. Otherwise it could be seen at full size
    // before it leaves the bag.
    card.GetTransform().SetLocalScale(Vector3::Zero);
  }
}

// An empty id ends the selection. The guard freezes _selected once a confirmation is under way, so
// the summary shows the option that was confirmed.
void PrismBagOpenView::SelectCard(const std::string& id) {
  if (_stage != Stage::Choosing) return;
  _selected = id;
  for (const auto& card : _cards) card->SetSelected(id);
}

void PrismBagOpenView::OnConfirmSelection() {
  if (_stage != Stage::Choosing) return;
  // The stage and the overlay change before the event is raised: a listener may report success or
  // failure at once, and what that sets must come last. The event gets a copy of the id, so the
  // reference it passes on doesn't depend on _selected.
  _stage = Stage::Confirming;
  _loadingOverlay->GetObject().SetActive(true);
  const std::string selected = _selected;
  SelectionConfirmed(selected);
}

void PrismBagOpenView::OnConfirmSelectionSuccess() {
  _stage = Stage::Summary;
  _stageTime = 0;
  _loadingOverlay->GetObject().SetActive(false);
  _chooseYourCardText->GetObject().SetActive(false);
  Play(BagSection::EmptyIdle);
  for (size_t i = 0; i < _cards.size(); ++i) {
    if (_options[i].Id != _selected) {
      _cards[i]->GetObject().SetActive(false);
      continue;
    }
    _cards[i]->ShowAsSummary();
    _services->MetagameAudio->PlayCardReveal(CardRarityToRevealType(_options[i].PrizeData));
  }
}

// _selected and the look of the cards stay as they are, so the player can confirm the same offer
// again without tapping it anew.
void PrismBagOpenView::OnConfirmSelectionFail(const LocalizedString& error) {
  _stage = Stage::Choosing;
  _loadingOverlay->GetObject().SetActive(false);
  Localizer::ApplyLocalization(_errorMessage.Get(), error);
  // Stops the fade of an earlier error, which would otherwise dim the new message before its 2.5
  // seconds are over.
  core::Tween::KillAll(*_errorMessageCanvas);
  _errorMessageCanvas->alpha = 1;
  core::TweenTo(*_errorMessageCanvas, _errorMessageCanvas->alpha, 0, 1.5f).Delayed(2.5f);
}

// The controller

static std::vector<PrismBagCardOption> OptionsOf(const PrizeDataFactory& prizes, const PrismBagTrade& trade) {
  std::vector<PrismBagCardOption> options;
  for (const metagame::PlayerMaxedCardTradeOption& option : trade.Options) switch (option.TradeOptionType) {
      case PlayerMaxedCardTradeOptionType::TradeOptionItem:
        options.push_back({option.Id, prizes.CreateItemPrizeData(option.ItemId, option.Quantity, false)});
        break;
      case PlayerMaxedCardTradeOptionType::TradeOptionSoftCurrency:
        options.push_back({option.Id, PrizeDataFactory::CreateCoinPrizeData(option.Quantity)});
        break;
      case PlayerMaxedCardTradeOptionType::TradeOptionHardCurrency:
        options.push_back({option.Id, PrizeDataFactory::CreateGemPrizeData(option.Quantity)});
        break;
      // CreateView needs this list before it can call PrismBagOpenView::Create, so an unknown type
      // throws before a canvas exists, and no controller is constructed.
      default: throw core::OutOfRange("an offer of an unknown type");
    }
  return options;
}

static PrismBagOpenView& CreateView(const Services& services, const PrismBagTrade& trade) {
  const PrizeDataFactory prizes(services);
  const BagItemPrizeData resource =
      metagame::MetagameBoostersConfig::IsWildcard(trade.WildcardBoosterId)
          ? prizes.CreateBoosterPrizeData(trade.WildcardBoosterId, trade.ResourceQuantity)
          : prizes.CreateItemPrizeData(trade.ResourceId, trade.ResourceQuantity, false);
  return PrismBagOpenView::Create(services, resource, OptionsOf(prizes, trade));
}

PrismBagOpenViewController::PrismBagOpenViewController(const Services& services, const PrismBagTrade& trade)
    : ViewControllerImplementation(CreateView(services, trade)), _services(services) {
  TView().SelectionConfirmed.Add<&PrismBagOpenViewController::OnSelectionConfirmed>(this);
  TView().DetailsClicked.Add<&PrismBagOpenViewController::OnDetailsClicked>(this);
  TView().Finished.Add<&PrismBagOpenViewController::OnFinished>(this);
}

void PrismBagOpenViewController::Present() {
  _services->LiveopsTools->BlockPopups();
  TView().Show();
}

void PrismBagOpenViewController::OnConfirmationFail(std::string_view code) {
  TView().OnConfirmSelectionFail(Localizer::Localize("generic_error", {code}));
}

void PrismBagOpenViewController::OnDetailsClicked(const std::string& itemId) {
  PresentViewController(CreateConsumableSimpleInfoViewController(_services, itemId));
}

void PrismBagOpenViewController::OnFinished() {
  // The dismissal comes first because listeners to Finished are promised that the screen has
  // closed.
  SelfDismiss();
  Finished();
}

std::shared_ptr<PrismBagOpenViewController> CreatePrismBagOpenViewController(const Services& services,
                                                                             const PrismBagTrade& trade) {
  return core::Make<PrismBagOpenViewController>(services, trade);
}

}  // namespace ui
