/*
 * Builds the home screen's button for an offer and decides which picture stands for the offer's
 * reward. Create lays out the layers, some of them hidden, and the setters then fill, show or
 * reorder them. SetupOffer drives this for an offer: it sets the title, lets ShowReward pick one
 * picture, and applies the colours when the offer's look arrives. Layers depend on sibling order,
 * where a later sibling lies in front, so a layer added afterwards is moved to the index of the
 * one it must lie behind.
 */
#include "ui/screens/offers/offer_button.h"

#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/format.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/offer.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/shop/pack_pictures.h"

namespace ui {

using metagame::OfferContentType, metagame::PackReward;

// The children are created from back to front: background picture, glow, main picture, then the
// texts and the gem. Changing the order of these calls changes what covers what.
OfferButtonView& OfferButtonView::Create(theme::Parent parent, std::string name) {
  Image& ground = theme::CreatePanel(parent, Size, theme::ButtonSurface(theme::Tone::Orange, 0));
  ground.GetObject().name = std::move(name);
  ground.surface.radii = {32, 0, 32, 0};
  auto& view = ground.GetObject().Add<OfferButtonView>();
  view._background = &ground;
  view._backgroundPicture = &theme::CreateIcon(ground, "");
  view._backgroundPicture->GetRect().Fill();
  // Lets the picture stretch to the button's shape. It stays hidden until Customize gets a look
  // that names one.
  view._backgroundPicture->preserveAspect = false;
  view._backgroundPicture->GetObject().SetActive(false);
  view._glow = &theme::Place(theme::CreateIcon(ground, "glow", 190), {4, 2}, {190, 190});
  view._glow->GetObject().SetActive(false);
  view._image = &theme::Pin(theme::CreateIcon(ground, "gift"), {0.5f, 0.5f}, {4, -8}, {88, 88});
  theme::Lettering title = theme::Caption(theme::Tone::Orange, 27).Wrapped();
  title.style.leastScale = 0.6f;
  title.style.lineSpacing = 0.84f;
  view._title = &theme::Pin(theme::CreateText(ground, "", title), {0.5f, 1}, {4, -32}, {154, 56});
  theme::Lettering footer = theme::Caption(theme::Tone::Orange, 34);
  footer.style.leastScale = 0.6f;
  // Shared by the time and the price: SetRemainingTime and SetPrice both write here, so the later
  // call decides what is shown.
  view._footer = &theme::Pin(theme::CreateText(ground, "", footer), {0.5f, 0}, {4, 28}, {166, 44});
  view._amount = &theme::Pin(theme::CreateText(ground, "", footer), {0.5f, 0}, {44, 66}, {90, 40});
  view._gem = &theme::Pin(theme::CreateIcon(ground, "gem"), {0, 0}, {48, 28}, {36, 36});
  view._gem->GetObject().SetActive(false);
  return view;
}

void OfferButtonView::SetTitle(const LocalizedString& title) {
  Localizer::ApplyLocalization(_title.Get(), ToUpper(title));
}
void OfferButtonView::SetRemainingTime(int64_t seconds) {
  _footer->SetText(MetagameUtil::PrettyStringFromSeconds(seconds));
}
void OfferButtonView::SetPrice(int32_t gems) {
  _gem->GetObject().SetActive(true);
  // Moves the text from x 4 to x 26, which makes room for the gem at the left edge.
  _footer->GetRect().SetOffset({26, 28});
  _footer->SetText(core::FormatNumber(gems, "N0"));
}
void OfferButtonView::SetPicture(assets::SpritePromise picture) {
  // The wrapper is tied to the image at the first promise and used again for later ones.
  if (!_sprite) _sprite.emplace(*_image);
  _sprite->SetSprite(std::move(picture));
}
// For a sprite that is already at hand: it goes straight to the image, without the wrapper.
void OfferButtonView::SetPicture(std::shared_ptr<Sprite> picture) { _image->sprite = std::move(picture); }
void OfferButtonView::SetAmount(int32_t amount) {
  Localizer::ApplyLocalization(_amount.Get(), "arena_pack_value_number", {amount});
}

void DecorateForLegend(theme::Parent ground) {
  Image& pattern = theme::CreateIcon(ground, "PatternCharacter");
  pattern.GetRect().Fill(4, 4, 4, 4);
  pattern.color = theme::PaleGold.WithAlpha(0.35f);
}

// The champion is shown on their own colour, whatever the offer's colour is.
void OfferButtonView::SetCharacter(assets::SpritePromise picture, const core::Gradient& color,
                                   bool isLegendary) {
  Image& ground = theme::CreatePanel(*this, {}, Surface(Fill::Of(color)));
  ground.surface.radii = _background->surface.radii;
  ground.GetObject().name = "CharacterGround";
  ground.takesTouches = false;
  ground.GetRect().Fill();
  // The new panel was added last, in front of everything. Taking the glow's index puts it just
  // behind the glow, yet in front of the background and its picture, which it covers.
  ground.GetTransform().SetSiblingIndex(_glow->GetTransform().SiblingIndex());
  if (isLegendary) DecorateForLegend(ground);
  SetPicture(std::move(picture));
}

void OfferButtonView::SetCard(assets::SpritePromise picture, core::Color border) {
  // The picture fits inside the frame: a width of 72 less a border of 6 on both sides leaves 60,
  // and the picture is shrunk from 88 to 58 and moved to the card's centre.
  Image& card = theme::CreatePanel(*this, {}, Surface(theme::Night.WithAlpha(0.5f), 16).Border(6, border));
  theme::Pin(card, {0.5f, 0.5f}, {4, -6}, {72, 84});  // between the texts
  card.GetObject().name = "Card";
  card.takesTouches = false;
  // Puts the card directly behind the picture; otherwise it would cover both the picture and the
  // texts.
  card.GetTransform().SetSiblingIndex(_image->GetTransform().SiblingIndex());
  theme::Pin(*_image, {0.5f, 0.5f}, {4, -6}, {58, 58});
  SetPicture(std::move(picture));
}

// Can be called again with another look, as it overwrites everything it sets. The main picture and
// a champion's own ground aren't touched.
void OfferButtonView::Customize(const OfferAssets& assets) {
  const OfferAssets::ButtonCustomization& look = assets.HomeButtonCustomization;
  _background->surface.fill = Fill::Of(look.Background);
  _backgroundPicture->GetObject().SetActive(!look.Image.empty());
  _backgroundPicture->sprite = Sprites::Find(look.Image);
  // Create leaves the glow hidden, so it first appears together with the colour from the look.
  _glow->GetObject().SetActive(true);
  _glow->color = look.Glow;
  _title->look.fill = look.Text;
  _footer->look.fill = look.Timer;
}

RectTransform& OfferButtonView::PictureArea() {
  // The image is hidden rather than destroyed, because its sibling index is still needed below and
  // the other setters refer to it.
  _image->GetObject().SetActive(false);
  RectTransform& area = RectTransform::Create("Picture", &GetTransform());
  area.SetSiblingIndex(_image->GetTransform().SiblingIndex());  // behind the texts
  area.SetOffset({4, 2});
  return area;
}

// What an offer shows

// Returns the rarest item. Of equally rare ones, the one of the latest tour wins.
static const std::string& SelectHighestItem(const metagame::ItemConfigCollection& items,
                                            const PackReward& reward) {
  // Pairs compare by rarity first and by tour only when the rarities are equal: (3, tour 5) beats
  // (3, tour 2), but (4, tour 1) beats both. The result is dereferenced at once, so the reward
  // must have at least one item. The returned reference points into the reward and is valid no
  // longer than its Items.
  return std::ranges::max_element(reward.Items, {},
                                  [&](const auto& item) {
                                    const metagame::MetagameItemInfo& info =
                                        items.GetItemConfig(item.first).MetagameInfo;
                                    return std::pair(info.Rarity, info.UnlockTourNumber());
                                  })
      ->first;
}

// Needs a reward with at least one item. The cases are tried in order: an offer of bag items shows
// its rarest item with the amount, then a racket is preferred even to a rarer item, and only after
// that does the rarest item decide between a champion and a framed card.
static void ShowItems(OfferButtonView& button, const Services& services, const metagame::Offer& offer) {
  const PackReward& reward = offer.Reward();
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  const std::string& highest = SelectHighestItem(items, reward);
  // Takes the first string in the order of the map, not the rarest one.
  const auto string = std::ranges::find_if(
      reward.Items, [&](const auto& item) { return items.GetItemConfig(item.first).IsString(); });
  if (offer.ContentType() == OfferContentType::BagItemOffer) {
    button.SetPicture(services->ItemAssets->GetItemSprite(highest));
    button.SetAmount(reward.Items.at(highest));
  } else if (string != reward.Items.end()) {
    UIRacketBuilder::Create(button.PictureArea(), {150, 130})
        .SetupAlternate(services->ItemAssets->GetLook(std::array{string->first}, ""), 0.7f,
                        /*shadowEnabled=*/true);
  } else if (items.GetItemConfig(highest).IsCharacter()) {
    const assets::CharacterItemAsset& character = services->ItemAssets->GetCharacterItemAsset(highest);
    button.SetCharacter(services->ItemAssets->GetCharacterItemLargeSpritePromise(highest), character.Color,
                        character.IsLegendary);
  } else {
    button.SetCard(services->ItemAssets->GetItemSprite(highest),
                   RarityTone(items.GetItemConfig(highest).MetagameInfo.Rarity).light);
  }
}

// An offer of this type without items counts as an ordinary one, so that neither the title nor the
// picture looks for an item that isn't there.
static bool IsOfBagAndCards(const metagame::Offer& offer) {
  return offer.ContentType() == OfferContentType::BagItemOffer && !offer.Reward().Items.empty();
}

// The first kind of content that matches gives the picture, so the order of the branches is the
// order of precedence. If none matches, the gift set in Create remains.
static void ShowReward(OfferButtonView& button, const Services& services, const metagame::Offer& offer) {
  constexpr int32_t pile = 3;  // several tickets are always shown as a pile
  const PackReward& reward = offer.Reward();
  // Finds the bag that takes longest to open. Bags with an amount of zero count as -1 and lose to
  // those that are really included. If all amounts are zero, one of them is still found, hence the
  // second check of the amount below.
  const auto longest = std::ranges::max_element(reward.Chests, {}, [&](const auto& bag) {
    return bag.second > 0 ? services->Configs->BagsConfig->GetTotalSecondsToOpen(bag.first) : -1;
  });
  if (IsOfBagAndCards(offer))
    ShowItems(button, services, offer);
  else if (!reward.Skins.empty())
    button.SetPicture(services->ItemAssets->GetSkinSprite(reward.Skins.front()));
  else if (!reward.Items.empty())
    ShowItems(button, services, offer);
  else if (longest != reward.Chests.end() && longest->second > 0)
    button.SetPicture(
        services->BagAssets->GetBagSpritePromise(services->BagAssets->GetBagAssetsByType(longest->first)));
  else if (!reward.Tickets.empty())
    button.SetPicture(services->ItemAssets->GetTicketSprite(reward.Tickets.begin()->first,
                                                            reward.Tickets.begin()->second > 1 ? pile : 1));
  else if (reward.HasHardCurrency())
    button.SetPicture(PictureOfGems(services, reward.HardCurrency));
  else if (reward.HasSoftCurrency())
    button.SetPicture(PictureOfCoins(services, reward.SoftCurrency));
  else if (!reward.Boosters.empty())
    button.SetPicture(services->ItemAssets->GetBoosterRewardSprite(reward.Boosters.begin()->first));
}

void SetupOffer(OfferButtonView& button, const Services& services, const metagame::Offer& offer) {
  // The name in the title is that of the first item in the map, while the picture shows the rarest
  // one.
  button.SetTitle(IsOfBagAndCards(offer)
                      ? Localizer::Localize("generic_offer", {services->ItemAssets->GetItemName(
                                                                 offer.Reward().Items.begin()->first)})
                      : Localized(offer.Metadata.HomeTitle));
  ShowReward(button, services, offer);
  // The callback may run after the button is gone, so it holds a Ref and checks it. If no look
  // arrives, a default OfferAssets supplies the built-in one.
  button.Own(LoadOfferAssets(services, offer.Metadata.Customization.Asset)
                 ->ApplyToCallback([view = core::Ref<OfferButtonView>(&button)](const auto& assets) {
                   if (view) view->Customize(assets ? *assets : OfferAssets());
                 }));
}

}  // namespace ui
