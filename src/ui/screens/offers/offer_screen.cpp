/*
 * Connects one offer's data with its OfferView. The constructor fills in texts, contents and price
 * and picks the variant of the layout; Present then applies the loaded colours and pictures and
 * refreshes the price. From then on the view's Updated event drives HandleUpdate, which keeps time
 * and purchases left current and raises Expired or SoldOut at the end. Clicks and touched details
 * are passed to the owner as events, except for bags, which are explained here.
 */
#include "ui/screens/offers/offer_screen.h"

#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/offers/offer_contents.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/rewards/bag_content_view.h"

namespace ui {

using metagame::ItemRarity;

ViewController& ScreenOf(ViewController& part) {
  ViewController* screen = &part;
  // Climbs until a controller has no parent or was presented by its parent. An offer attached
  // inside a presented popup was not presented itself, so the search goes on to the popup and ends
  // there.
  while (screen->Parent() && screen->Parent()->PresentedViewController().get() != screen)
    screen = screen->Parent();
  return *screen;
}

// Returns the key of the hint that outfits or strings can be touched for details. Null if there are none.
static const char* DetailsKey(const metagame::PackReward& reward, const std::vector<OfferCell>& contents) {
  // Outfits come first: a reward with both an outfit and a string gets the hint for outfits.
  if (!reward.Skins.empty()) return "label_skin_details";
  const bool hasString =
      std::ranges::any_of(contents, [&](const OfferCell& cell) { return reward.Items.contains(cell.Id); });
  return hasString ? "label_string_details" : nullptr;
}

OfferViewController::OfferViewController(const Services& services,
                                         std::shared_ptr<const metagame::Offer> offer,
                                         OfferView::Layout layout,
                                         std::shared_ptr<IWalletViewController> wallet)
    : ViewControllerImplementation(OfferView::Create(layout)),
      _services(services),
      _offer(std::move(offer)),
      _wallet(std::move(wallet)),
      _isLimited(layout == OfferView::Layout::Popup && _offer->Metadata.Customization.IsLimitedOffer),
      _assets(LoadOfferAssets(services, _offer->Metadata.Customization.Asset)) {
  OfferView& view = TView();
  const bool isHalf = layout == OfferView::Layout::Half;
  const metagame::OfferMetadata& metadata = _offer->Metadata;
  view.SetHeading(Localized(metadata.HomeTitle));
  view.SetTitle(OfferTitle(_services, *_offer, layout == OfferView::Layout::Popup));
  view.SetFootnote(Localized(metadata.Footnote));
  if (_isLimited) view.SetNote(Localizer::Localize(metadata.Customization.LimitedOfferNoteKey));
  const std::vector<OfferCell> contents = OfferContents(_services, *_offer, isHalf);
  const auto& remote = _services->Configuration->RemoteConfiguration();
  const char* const details = remote.EnableOffersRevamp ? nullptr : DetailsKey(_offer->Reward(), contents);
  const bool hasBags = !_offer->Reward().Chests.empty();
  if (details)
    view.SetInfo(Localizer::Localize(details));
  else if (isHalf && hasBags && !remote.EnableOffersRevamp)
    view.SetInfo(OfferTextsOf(_services).FormatBagPrizeInlineDescription(_offer->Reward()));
  view.Contents().Setup(_services, contents);
  // Offers with more than four kinds of contents only show a description that was written for them.
  if (contents.size() <= 4 || !metadata.Description.Key.empty())
    view.SetDescription(OfferDescription(_services, *_offer));
  using Type = metagame::OfferContentType;
  const Type type = _offer->ContentType();
  // Offers of a champion, or of a bag with cards, have a look of their own where there is room for it.
  const bool isSpecial = !isHalf && (type == Type::CharacterOffer || type == Type::CharacterUnlockedOffer ||
                                     type == Type::BagItemOffer);
  // The summary of bags takes the place of the description, or of the footnote in the half layout.
  // Special and rolling offers keep their texts.
  const bool isDetailed = remote.EnableDetailedOffers && hasBags && !isSpecial && type != Type::RollingOffer;
  if (isDetailed) SetupDetails();
  SetupPrice();
  using enum metagame::ProductKind;
  const bool isOlder =
      isDetailed || isSpecial || (isHalf && (_offer->Kind == ArenaOffer || _offer->Kind == SpecialOffer));
  // With EnableOffersRevamp on, SetInfo is not called above. In the half layout both would move
  // the contents, so they must not be combined.
  if (remote.EnableOffersRevamp && !isOlder) view.Revamp();

  view.Clicked.Add<&OfferViewController::Clicked>(this);
  view.InfoClicked.Add<&OfferViewController::OnInfoClicked>(this);
  view.Updated.Add<&OfferViewController::HandleUpdate>(this);
}

// Runs in the constructor and again on each Present, because the kind of discount depends on the
// current time as well as on when the profile was created.
void OfferViewController::SetupPrice() {
  const metagame::BuyInfo& price = _offer->Pack->BuyInfo;
  std::shared_ptr<Sprite> token;
  if (price.Currency() == metagame::BuyInfo::CurrencyType::Token)
    token = _services->ItemAssets->GetTicketSprite(price.TokenCurrency.Id, price.TokenCurrency.Cost)
                ->AssetOrDefault();
  TView().SetPrice(price, PriceOf(_services, price), token);
  const auto now = core::DateTime::FromUnixSeconds(_services->Clock->Now());
  const auto& discount = _services->Configuration->RemoteConfiguration().OfferDiscount;
  TView().SetDiscount(discount.GetDiscountType(_services->Caches->PlayerCache->Profile().CreatedAt, now),
                      _offer->Metadata.Value);
}

// Shows what all bags hold together.
void OfferViewController::SetupDetails() {
  metagame::BagSummary total;
  const metagame::PackReward& reward = _offer->Reward();
  for (const auto& [type, count] : reward.Chests) {
    const auto* bag = _services->Configs->BagsConfig->GetMatchBagConfigWithType(type);
    // One bag without a known prize for this tour would make the sums too low, so no summary is
    // shown at all and the usual text stays.
    if (!bag || !bag->PrizePerTour.contains(reward.ChestsTourId())) return;  // unknown content
    const metagame::BagSummary one = bag->GetSummary(reward.ChestsTourId());
    // Two bags of 10 cards with 3 epic ones each add 20 cards and 6 epic ones.
    total.TotalItems += count * one.TotalItems;
    total.TotalStrings += count * one.TotalStrings;
    for (const auto& [rarity, cards] : one.TotalPerRarity) total.TotalPerRarity[rarity] += count * cards;
  }
  TView().ShowDetails(total);
}

void OfferViewController::Present() {
  // Dismiss drops this connection, so each Present makes a new one. The assets may arrive late,
  // hence the test for the view.
  _customizing = _assets->ApplyToCallback([this](const auto& assets) {
    if (View()) TView().Customize(ColoredAs(assets ? *assets : OfferAssets()));
  });
  TView().TransitionEnter();
  SetupPrice();
  // The flag must be set before HandleUpdate, which raises no end event while it is false. A
  // repeated Present without Dismiss in between does not raise Shown again.
  if (std::exchange(_isPresented, true)) return;
  Shown();
  HandleUpdate();  // tells the owner at once if the offer is over
}

// Offers about a champion have the champion's colours.
OfferAssets OfferViewController::ColoredAs(OfferAssets assets) const {
  if (_offer->Metadata.Customization.HideIcon) assets.OfferCustomization.ThematicImage.clear();
  using enum metagame::OfferContentType;
  const bool isOfCharacter =
      _offer->ContentType() == CharacterOffer || _offer->ContentType() == CharacterUnlockedOffer;
  if (!isOfCharacter || _offer->Reward().Items.empty()) return assets;
  const std::string& item = _offer->Reward().Items.begin()->first;
  if (!_services->ItemAssets->Items().Is<assets::CharacterItemAsset>(item)) return assets;
  const assets::CharacterItemAsset& character = _services->ItemAssets->GetCharacterItemAsset(item);
  // A gradient counts only if it has at least two colours. A limited edition with one colour falls
  // back to the champion's usual gradient, and if that has one colour too, the loaded background
  // stays.
  const bool hasLimitedColor = _isLimited && character.LimitedEditionColor.Colors().size() > 1;
  const core::Gradient& color = hasLimitedColor ? character.LimitedEditionColor : character.Color;
  OfferAssets::LayoutCustomization& look = assets.OfferCustomization;
  if (color.Colors().size() > 1) {
    look.Background = color;
    // Without a fixed colour, OfferView::Customize picks one that is readable on the new
    // background. With a background picture the loaded colour is kept.
    if (look.BackgroundImage.empty()) look.DescriptionColor.reset();
  }
  if (_isLimited)
    look.BackgroundPattern.clear();
  else if (character.IsLegendary)
    look.BackgroundPattern = "PatternCharacter";
  return assets;
}

void OfferViewController::Dismiss() {
  _isPresented = false;
  _customizing.Disconnect();
}

void OfferViewController::ShowPurchasesLeft(int32_t left) {
  OfferView& view = TView();
  // A footnote written for the offer has priority over the number of purchases left.
  if (_offer->Metadata.Footnote.Key.empty())
    view.SetFootnote(_offer->OneTime()
                         ? Localizer::Localize("arena_pack_limited_offer_message")
                         : Localizer::Localize("segmented_offers_purchases_left_alternative", {left}));
  view.SetSoldOut(left == 0);
}

void OfferViewController::HandleUpdate() {
  OfferView& view = TView();
  const int32_t left = _offer->RemainingPurchases();
  view.SetRemainingTime(_offer->RemainingTime(*_services->Clock));
  // _shownLeft starts empty and so differs from any number: the first call sets the texts even
  // when nothing is left.
  if (std::exchange(_shownLeft, left) != left) ShowPurchasesLeft(left);
  const bool isExpired = _offer->Expired(*_services->Clock);
  // Before Present and after Dismiss only the view is refreshed. An offer that is both expired and
  // sold out counts as expired. Updates stop before the event is raised, so that it is not
  // repeated with each update.
  if (!_isPresented || (!isExpired && left > 0)) return;
  view.StopUpdates();
  (isExpired ? Expired : SoldOut).Raise();
}

// Details of the contents

void OfferViewController::OnInfoClicked(const std::string& id) {
  // The id of a bag is a key of the reward's chests. Other ids go to the owner, such as the popup,
  // whose OfferDetails explains them.
  _offer->Reward().Chests.contains(id) ? ShowBag(id) : OpenedDetails(id);
}

// Opens nothing if there is no description for the bag. The popup is presented by the enclosing
// screen, since the offer may just be a part attached to it.
void OfferViewController::ShowBag(const std::string& type) {
  if (const auto bag = DescribeBag(_services, type, _offer->Reward().ChestsTourId()))
    ScreenOf(*this).PresentViewController(CreateRankingBagPopupController(_services, *bag, _wallet));
}

}  // namespace ui
