/*
 * Turns an offer's reward into a list of cells and shows them in a grid. OfferContents makes the
 * cells: it uses ContentSummary to decide whether a champion or a racket deserves a live model,
 * shortens texts when there is little room, and sorts live models to the front.
 * OfferContentsView::Setup divides its area among the cells, and Add builds each one according to
 * its LiveModel. Texts and info icons are remembered in the view, so that Customize can recolour
 * or replace them later. An outfit that isn't downloaded yet is put on by Dress, which runs on its
 * own.
 */
#include "ui/screens/offers/offer_contents.h"

#include "assets/characters/look.h"
#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/animation/animator.h"
#include "engine/core/delay.h"
#include "engine/core/format.h"
#include "foundation/network/network_utils.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/offer.h"
#include "presentation/characters/character_customization.h"
#include "presentation/characters/character_menu_visual.h"
#include "ui/cards/card_widgets.h"
#include "ui/cards/reward_cards.h"
#include "ui/cards/widget_factory.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/uniform_font_scaler.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/offers/offer_assets.h"
#include "ui/screens/offers/offer_button.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/shop/pack_pictures.h"

namespace ui {

using metagame::PackReward;
using Model = OfferCell::Model;

// Used twice: an offer with this many kinds of content gets short texts, and a list with more
// cells than this is split into two lines.
static constexpr int32_t kInOneRow = 4;

// Counts the entries with a positive amount, not the sum of the amounts: amounts of 5, 0 and 1
// give 2.
static int32_t CountOf(const PackReward::Amounts& amounts) {
  return static_cast<int32_t>(
      std::ranges::count_if(amounts, [](const auto& item) { return item.second > 0; }));
}

ContentSummary::ContentSummary(const PackReward& reward, const metagame::ItemConfigCollection& items)
    : Skins(static_cast<int32_t>(reward.Skins.size())), Bags(CountOf(reward.Chests)) {
  // Each kind of item counts once, however many of it there are.
  for (const auto& [id, count] : reward.Items)
    if (count > 0) ++(items.GetItemConfig(id).IsString() ? Strings : Others);
  // Each currency adds one. A booster or ticket adds 3, which by itself exceeds the limit of 2 in
  // Featured, so an offer that contains any has no featured model.
  Others += reward.HasSoftCurrency() + reward.HasHardCurrency() +
            3 * (CountOf(reward.Boosters) + CountOf(reward.Tickets));
}

// One skin with a bag and coins makes 1 + 1 = 2 companions and features the character. One racket
// with two bags features the racket, but a racket alone doesn't, as it needs one or two companions
// besides strings. Half-size offers can still feature a character, but not a racket.
Model ContentSummary::Featured(bool isHalf) const {
  if (Skins == 1 && Bags + Strings + Others <= 2) return Model::Character;
  const bool hasCompany = Bags + Others >= 1 && Bags + Others <= 2;
  return !isHalf && Skins == 0 && Strings == 1 && hasCompany ? Model::Racket : Model::None;
}

// Cells are added by kind: coins, gems, bags, items, skins, boosters, tickets. Entries with an
// amount below one are skipped. The final sort keeps this order except for live models.
std::vector<OfferCell> OfferContents(const Services& services, const metagame::Offer& offer, bool isHalf,
                                     bool isInChainPopup) {
  const PackReward& reward = offer.Reward();
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  const Model featured = ContentSummary(reward, items).Featured(isHalf);
  // Counts different kinds, not amounts. Coins, gems and two kinds of bag make 4, which is already
  // crowded.
  const int32_t kinds = reward.HasSoftCurrency() + reward.HasHardCurrency() + CountOf(reward.Chests) +
                        CountOf(reward.Items) + int32_t(reward.Skins.size()) + CountOf(reward.Boosters) +
                        CountOf(reward.Tickets);
  const bool isCrowded = kinds >= kInOneRow;
  const bool isShort = isHalf || isCrowded;  // there is only room for quantities
  const bool isOfCharacter = offer.ContentType() == metagame::OfferContentType::CharacterOffer ||
                             offer.ContentType() == metagame::OfferContentType::CharacterUnlockedOffer;
  // In these offers items are shown as a stack of cards, which takes precedence over a featured
  // racket.
  const bool hasStacks = isOfCharacter || offer.ContentType() == metagame::OfferContentType::BagItemOffer;
  const auto texts = OfferTextsOf(services);
  std::vector<OfferCell> cells;
  // Three of something become "x3" followed by the name, or just "x3" when there is little room.
  // The name's language is passed on with the joined text.
  const auto counted = [&](int32_t count, const LocalizedString& name) {
    const std::string times = "x" + core::FormatNumber(count, "N0");
    return isShort ? LocalizedString(times) : LocalizedString(times + " " + name.Text, name.Language);
  };

  if (reward.HasSoftCurrency())
    cells.push_back({.Sprite = assets::Ready(PictureOfCoins(services, reward.SoftCurrency)),
                     .Text = LocalizedString(core::FormatNumber(reward.SoftCurrency, "N0"))});
  if (reward.HasHardCurrency())
    cells.push_back({.Sprite = assets::Ready(PictureOfGems(services, reward.HardCurrency)),
                     .Text = LocalizedString(core::FormatNumber(reward.HardCurrency, "N0"))});
  // Decides whether bags get an Id, and with it an info button. Bags of a rolling offer get one
  // just in the chain popup.
  const bool canOpenBags =
      services->Configuration->RemoteConfiguration().OfferViewConfiguration.BagInfoButtonEnabled &&
      (offer.Kind != metagame::ProductKind::RollingOffer || isInChainPopup);
  for (const std::string& bag : texts.OrderByPrice(reward.OrderedChests())) {
    const int32_t count = reward.Chests.at(bag);
    if (count < 1) continue;
    const LocalizedString name = texts.FormatBagPrizeDescription(bag);
    const bool isNamed = offer.Metadata.Customization.ShowBagDescription;
    // Without a description, the text is the bare quantity, even "x1". With one, a single bag in a
    // roomy offer shows its name alone, and other cases go through counted.
    cells.push_back(
        {.Id = canOpenBags ? bag : "",
         .Sprite = services->BagAssets->GetBagSpritePromise(services->BagAssets->GetBagAssetsByType(bag)),
         .Text = !isNamed               ? LocalizedString("x" + core::FormatNumber(count, "N0"))
                 : count > 1 || isShort ? counted(count, name)
                                        : name});
  }
  for (const auto& [id, count] : reward.Items) {
    if (count < 1) continue;
    const metagame::ItemConfig& item = items.GetItemConfig(id);
    // Stays empty for items that aren't characters. The callback gives the large sprite for each
    // form that is asked for.
    const auto forms = item.IsCharacter()
                           ? DualCharacterForms::Resolve(
                                 id, items, *services->ItemAssets,
                                 [&](std::string_view form) {
                                   return services->ItemAssets->GetCharacterItemLargeSpritePromise(form);
                                 })
                           : std::nullopt;
    // A non-empty Id gives the cell an info button, which here is meant for rackets outside
    // rolling offers.
    cells.push_back({.Id = item.IsString() && offer.Kind != metagame::ProductKind::RollingOffer ? id : "",
                     .Sprite = item.IsCharacter()
                                   ? services->ItemAssets->GetCharacterItemLargeSpritePromise(id)
                                   : services->ItemAssets->GetItemSprite(id),
                     .Forms = forms,
                     .Text = counted(count, services->ItemAssets->GetItemName(id)),
                     .LiveModel = hasStacks                                      ? Model::Cards
                                  : item.IsString() && featured == Model::Racket ? featured
                                                                                 : Model::None});
    // A champion outside a stack stands on their own colour and gets no border. Other plain cells
    // get a border in the colour of their rarity; stacks and rackets get neither.
    if (item.IsCharacter() && !hasStacks) {
      const assets::CharacterItemAsset& character = services->ItemAssets->GetCharacterItemAsset(id);
      cells.back().Ground = Fill::Of(character.Color);
      cells.back().IsLegendary = character.IsLegendary;
    } else if (cells.back().LiveModel == Model::None) {
      cells.back().Border = RarityTone(item.MetagameInfo.Rarity).light;
    }
    // Adds a second cell with the champion's model. This has to come after the changes above,
    // because they use cells.back() to reach the item's own cell.
    if (isOfCharacter && item.IsCharacter() && reward.Skins.empty() && !isHalf)
      cells.push_back({.Sprite = services->ItemAssets->GetCharacterItemLargeSpritePromise(id),
                       .Forms = forms,
                       .LiveModel = Model::Character,
                       .Character = id});  // no text: the previous cell has the name
  }
  // Featured requires exactly one skin, so at most one of these cells becomes a live model.
  // Character holds the champion who wears the skin, while Id is the skin itself.
  for (const std::string& id : reward.Skins)
    cells.push_back({.Id = id,
                     .Sprite = services->ItemAssets->GetSkinSprite(id),
                     .Text = isCrowded ? LocalizedString("x1") : texts.FormatSkinPrizeDescription(id),
                     .LiveModel = featured == Model::Character ? featured : Model::None,
                     .Character = services->Configs->SkinsConfig->GetSkinConfig(id).EquippableItemId});
  const metagame::MetagameBoostersConfig& boosters = *services->Configs->BoostersConfig;
  // Both maps go through the same steps; comparing the address tells below which one is being
  // read. The ticket's picture is requested for a single one, as the text gives the quantity.
  for (const auto* amounts : {&reward.Boosters, &reward.Tickets})
    for (const auto& [id, count] : *amounts)
      if (count > 0) {
        const RewardCardInfo card = services->WidgetFactory->GetRewardCardInfo(id, count);
        const bool isExplained =
            boosters.IsWildcard(id) || boosters.IsSMShard(boosters.GetBoosterTypeSafe(id));
        cells.push_back({.Id = isExplained ? id : "",
                         .Sprite = amounts == &reward.Tickets ? services->ItemAssets->GetTicketSprite(id, 1)
                                                              : card.Sprite,
                         .Text = isShort ? LocalizedString(card.Quantity) : card.Label});
      }
  // The projection gives false for a live character or racket, and false sorts before true. Coins,
  // bag, racket become racket, coins, bag; the sort is stable, so the rest keep their order.
  std::ranges::stable_sort(cells, {}, [](const OfferCell& cell) {
    return cell.LiveModel == Model::None || cell.LiveModel == Model::Cards;
  });
  return cells;
}

// The view

OfferContentsView& OfferContentsView::Create(theme::Parent parent) {
  return RectTransform::Create("OfferContentsView", &parent.transform).GetObject().Add<OfferContentsView>();
}

// Reads the view's current size, so the view must have been given its final area before this call.
void OfferContentsView::Setup(const Services& services, const std::vector<OfferCell>& cells) {
  constexpr float gap = 19;
  const core::Vector2 size = theme::RectOf(*this).Size();
  // The second value rounds up: 5 cells make 2 lines of (5 + 1) / 2 = 3, the last one with a place
  // left empty, while 4 cells stay in one line.
  const size_t lines = cells.size() > kInOneRow ? 2 : 1, inLine = (cells.size() + lines - 1) / lines;
  const bool isUpright = size.y > size.x;
  // In an upright area the lines run downwards, so 5 cells take 2 columns and 3 rows instead of 3
  // columns and 2 rows.
  const size_t columns = isUpright ? lines : inLine, rows = isUpright ? inLine : lines;
  // The gaps are taken off first: a width of 638 with 3 columns leaves (638 - 2 * 19) / 3 = 200
  // for each cell.
  const core::Vector2 cell{(size.x - gap * float(columns - 1)) / float(columns),
                           (size.y - gap * float(rows - 1)) / float(rows)};
  // Places are measured from the top left corner with y pointing up, and a rectangle's y is its
  // lower edge, hence the extra cell height. With 3 columns of cells 200 by 150, the cell at index
  // 4 lies in column 1 and row 1, at x 219 and y -169 - 150 = -319.
  for (size_t i = 0; i < cells.size(); ++i)
    Add(services, cells[i],
        {float(i % columns) * (cell.x + gap), -float(i / columns) * (cell.y + gap) - cell.y, cell.x, cell.y});
  // Must follow the loop, since Add is what fills _texts.
  GetObject().Add<UniformFontScaler>().SetTargets(_texts);
}

void OfferContentsView::Add(const Services& services, const OfferCell& cell, const core::Rect& place) {
  Image& panel =
      theme::CreatePanel(*this, {}, Surface(cell.Ground.value_or(theme::Night.WithAlpha(0.5f)), 32));
  if (cell.Border) panel.surface.Border(6, *cell.Border);
  if (cell.IsLegendary) DecorateForLegend(panel);
  panel.takesTouches = false;
  panel.GetObject().name = "OfferCell";
  // Matches the coordinates from Setup, which start at the top left corner.
  panel.GetRect().SetAnchors({0, 1}, {0, 1});
  panel.GetRect().SetOffsets({place.x, place.y}, {place.XMax(), place.YMax()});

  // In low cells, the text is beside the picture.
  const bool isLow = place.height < 160;
  // A cell of 200 by 150 is low: the picture is 150 * 0.8 = 120 wide and centred 75 from the left
  // edge. A cell of 200 by 300 has 256 of room, so the width limits the picture to 200 * 0.86 =
  // 172, centred 134 below the top.
  const float words = isLow ? place.height : 66, room = isLow ? place.height : place.height - 44;
  const float picture = std::min(room, place.width) * (isLow ? 0.8f : 0.86f);
  const core::Vector2 anchor = isLow ? core::Vector2{0, 0.5f} : core::Vector2{0.5f, 1};
  const core::Vector2 middle = isLow ? core::Vector2{place.height / 2, 0} : core::Vector2{0, -room / 2 - 6};
  Image& glow =
      theme::Pin(theme::CreateIcon(panel, "glow"), anchor, middle, {picture * 1.3f, picture * 1.3f});
  glow.color = core::Color::White.WithAlpha(0.6f);
  const auto show = [&](theme::Parent parent, float size) -> RewardSpriteView& {
    auto& view = RewardSpriteView::Create(parent, size);
    view.SetRewardSprite(cell.Sprite);
    if (!cell.Forms) return view;
    // Created when the first cell with several forms appears, then shared by all such cells of
    // this view.
    if (!_forms) _forms = std::make_shared<DualCharacterDrive>();
    DualCharacterCardEffect::Of(*view.GetObject().Get<Image>()).Play(*cell.Forms, _forms);
    return view;
  };
  // A champion with several forms isn't shown as a model but falls through to the last branch,
  // where show plays the forms on a flat picture.
  if (cell.LiveModel == Model::Character && !cell.Forms) {
    ShowCharacter(services, cell, panel, {place.width - 12, place.height - 12});
  } else if (cell.LiveModel == Model::Racket) {
    auto& racket = UIRacketBuilder::Create(panel, {place.width - 12, place.height - 40});
    theme::RectOf(racket).SetOffset({0, 24});
    racket.SetupAlternate(services->ItemAssets->GetLook(std::array{cell.Id}, ""), 0.7f,
                          /*shadowEnabled=*/true);
  } else if (cell.LiveModel == Model::Cards) {
    // A stack: two more cards lie behind the visible one.
    const core::Vector2 size{picture * 0.7f, picture * 0.94f};
    // The most tilted card comes first, so that the straight one is created last and lies in
    // front. Each is also shifted by 1.6 per degree: 22.4, 11.2 and 0. Just the front card carries
    // the picture.
    for (const float degrees : {14.f, 7.f, 0.f}) {
      Image& card = theme::CreatePanel(panel, {}, theme::CardSurface(theme::Tone::Epic));
      card.takesTouches = false;
      theme::Pin(card, anchor, middle + core::Vector2{degrees * 1.6f, 0}, size);
      card.GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, -degrees}));
      if (degrees == 0) theme::Place(show(card, size.x * 0.86f), {}, {size.x * 0.86f, size.x * 0.86f});
    }
  } else {
    theme::Pin(show(panel, picture), anchor, middle, {picture, picture});
  }

  theme::Lettering lettering = theme::Number(42);
  lettering.style.leastScale = 0.6f;
  lettering.style.wrap = TextStyle::Wrap::Late;
  if (isLow) lettering.At(Align::Left);
  Text& text = theme::CreateText(panel, "", lettering);
  text.look.fill = _textColor;
  text.GetRect().SetAnchors({0, 0}, {1, 0});
  // In a low cell the text starts after the square kept for the picture. Its right margin grows
  // from 10 to 58 if there is an info button, which is 50 wide and 6 from the edge.
  text.GetRect().SetOffsets({isLow ? place.height : 10, isLow ? 0.f : 2.f},
                            {isLow && !cell.Id.empty() ? -58.f : -10.f, words});
  Localizer::ApplyLocalization(&text, cell.Text);
  _texts.emplace_back(&text);

  if (cell.Id.empty()) return;
  const float side = isLow ? 50 : 60;
  auto& info = theme::Pin(theme::CreateIconButton<AnimatedButton>(panel, "info"), {1, isLow ? 0.5f : 1.f},
                          {-side / 2 - 6, isLow ? 3.f : -side / 2 - 6}, {side, side});
  // Widens the touch area on every side, so that the small button reaches the least size for
  // touches.
  info.GetObject().Get<Image>()->touchMargin = (theme::LeastTouch - side) / 2;
  Image& icon = theme::IconOf(info);
  icon.GetRect().SetSize({side * 0.7f, side * 0.7f});
  info.GetObject().name = "Info";
  _infoIcons.push_back(&icon);
  // Copies the Id, because the cell belongs to the caller's list and may be gone when the button
  // is clicked.
  _clicks.push_back(info.Clicked.Add([this, id = cell.Id] { InfoClicked(id); }));
}

// Dresses the champion once the outfit has been downloaded. Retries until then.
static core::Task<> Dress(CharacterPicture& champion, std::shared_ptr<assets::ItemAssetsFactory> assets,
                          std::vector<std::string> items, std::string skin) {
  // The assets, items and skin are taken by value because this goes on after the caller has
  // returned.
  constexpr float firstDelay = 2, longestDelay = 30;
  for (int32_t tries = 1;; ++tries) {
    const core::Task<assets::Look> loading = assets->LoadLook(items, skin);
    // Waits just for the load to end; whether the outfit has arrived is checked separately, so a
    // load that ends without it leads to another try after a delay.
    co_await loading.Ended();
    if (assets->IsSkinDownloaded(skin)) break;
    co_await core::RealDelay(
        foundation::NetworkUtils::CalculateRetryBackoff(tries, firstDelay, longestDelay));
  }
  // Builds the figure again with the outfit, then replaces the dark tint from ShowCharacter with
  // white.
  champion.Setup(assets->GetLook(items, skin), /*forceLookAt=*/true);
  champion.SetColor(core::Color::White);
}

// Until the outfit has been downloaded, shows the champion as a motionless dark figure, so that nobody
// mistakes the champion's usual clothes for the outfit.
void OfferContentsView::ShowCharacter(const Services& services, const OfferCell& cell, theme::Parent panel,
                                      core::Vector2 size) {
  const auto& assets = services->ItemAssets;
  const std::vector<std::string> items = assets::ItemAssetsFactory::OfferItems(
      cell.Character, *services->Configs->ItemsConfig, /*equipShoes=*/false);
  // A champion with text gives up 44 of the height and is raised by half of that, 22, which leaves
  // the strip at the bottom free. Without text, the champion keeps the full height.
  const float words = cell.Text.Text.empty() ? 0 : 44;  // the text is below the champion
  auto& champion = CharacterPicture::Create(panel, size - core::Vector2{0, words}, CharacterPicture::Bust);
  theme::RectOf(champion).SetOffset({0, words / 2});
  // An empty Id means that no outfit is involved, so there is nothing to wait for.
  if (cell.Id.empty() || assets->IsSkinDownloaded(cell.Id)) {
    champion.Setup(assets->GetLook(items, cell.Id), /*forceLookAt=*/true);
    return;
  }
  champion.Setup(assets->GetLook(items, ""), /*forceLookAt=*/true).Customization().Animator->speed = 0;
  champion.SetColor(theme::Night.WithAlpha(0.9f));
  // Starts the download without waiting for it, so the dark figure is on show in the meantime.
  Dress(champion, assets, items, cell.Id).Forget();
}

// The text colour is also stored, so cells added later pick it up. The info picture reaches just
// the icons that exist by now, so this belongs after Setup.
void OfferContentsView::Customize(const OfferAssets& assets) {
  _textColor = assets.OfferCustomization.ContentTextColor;
  for (const auto& text : _texts) text->look.fill = _textColor;
  for (const auto& icon : _infoIcons) icon->sprite = Sprites::Find(assets.OfferCustomization.InfoImage);
}

}  // namespace ui
