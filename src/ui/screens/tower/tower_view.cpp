/*
 * Builds the tower screen once, then refills and animates the same widgets from a provider. Create
 * lays the parts out empty; SetupHeader adds the header's prizes and texts, and UpdateFromProvider
 * picks a floor, keeps it in _floor and hands it to the floor list, the can, the hint and the loot
 * box. PlayEntryAnimation takes its sound and the look of its cards from _floor, so
 * UpdateFromProvider has to come before it. TransitionNextLevel calls UpdateFromProvider itself,
 * between playing the old can out and the new one in.
 */
#include "ui/screens/tower/tower_view.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/ui/layout.h"
#include "metagame/model/items/item_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_base.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/tower/cans.h"
#include "ui/screens/tower/cards.h"
#include "ui/screens/tower/loot_box.h"
#include "ui/screens/tower/reward_view.h"
#include "ui/screens/tower/scrolling_text.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using metagame::TowerOfFortuneFloor;
using metagame::TowerOfFortuneProvider;
using Kind = metagame::TowerOfFortuneFloorKind;

static const Surface& Violet() {
  static const Surface ground(Fill{theme::Rgb(0x5A1FB0), theme::Rgb(0x1A0740)});
  return ground;
}

TowerOfFortuneView& TowerOfFortuneView::Create(const Services& services) {
  constexpr float left = 300, right = TowerOfFortuneCardsView::Size.x, gap = 26,
                  loot = TowerOfFortuneLootBoxView::Size.y;
  constexpr float top = 300, least = 40,
                  most = 226;  // top: below the header; least, most: room at the tower's foot
  constexpr core::Vector2 upper{0.5f, 1}, lower{0.5f, 0};
  // The two columns are centred together, so the middle of each is half the other's width plus
  // half the gap from the centre. With a right column of 700, the left one would be at -363, from
  // -513 to -213, and the right one at 163, from -187 to 513.
  constexpr float leftAt = -(right + gap) / 2, rightAt = (left + gap) / 2;

  auto& view = ScreenView::Create<TowerOfFortuneView>("TowerOfFortuneView", Violet());
  view._services = services;
  view._assets = core::Make<TowerOfFortuneAssetsFactory>(services->AssetBundleLibrary);
  AnimatedButton& back = view.BackButton();
  theme::Dress(back, theme::ButtonStyle::Red);
  theme::RectOf(back).SetSize({theme::LeastTouch, theme::LeastTouch});
  theme::IconOf(back).sprite = Sprites::Find("cross");
  view.AddHeaderButton("Info", "info", view.InfoClicked);
  RectTransform& content = view.Content();
  Image& rays = theme::CreateIcon(theme::CreatePageRoom(view.Ground()), "rays");  // behind the lowest can
  theme::Pin(rays, {0.17f, 0.22f}, {}, {3400, 3400}).color = core::Color::White.WithAlpha(0.05f);
  view.CreateHeader();

  // The foot gets what the header, the cards, the loot and the 30 between them leave over, and the
  // cards shrink only when the foot is at its least. With 100 left over, the foot is 100 and the
  // cards keep their height; with 50 too little, the foot is 40 and the cards lose 90; with 300
  // left over, the foot stops at 226 and the rest stays empty above the loot box.
  const float height = content.Size().y;
  const float foot = std::clamp(height - top - TowerOfFortuneCardsView::Size.y - 30 - loot, least, most);
  const float room = std::min(height - top - 30 - loot - foot, TowerOfFortuneCardsView::Size.y);
  const Surface shade(theme::Rgb(0x0D0330, 0.5f), 40);
  Image& levels =
      theme::Pin(theme::CreatePanel(content, {}, shade), upper, {leftAt, -top - room / 2}, {left, room});
  levels.takesTouches = false;
  view._levels = &TowerOfFortuneLevelsScrollView::Create(levels);
  Image& table =
      theme::Pin(theme::CreatePanel(content, {}, shade), upper, {rightAt, -top - room / 2}, {right, room});
  table.takesTouches = false;

  view._lootBox = &theme::Pin(TowerOfFortuneLootBoxView::Create(content), lower, {rightAt, foot + loot / 2},
                              TowerOfFortuneLootBoxView::Size);
  view._can = &theme::Pin(TowerOfFortuneCanView::Create(content), lower, {leftAt, foot + loot / 2 + 18},
                          TowerOfFortuneCanView::Size);
  // Made after the can, to lie over it, from 8 below the foot to 52 above. UpdateFromProvider
  // fills in its text.
  Image& floor =
      theme::Pin(theme::CreatePill(content, "", theme::Tone::Green), lower, {leftAt, foot + 22}, {260, 60});
  view._level = &theme::CaptionOf(floor);
  view._level->SetStyle(theme::Strong(core::Color::White, 36).Capitals().style);
  // The cards are over everything else, since they fly.
  RectTransform& above = RectTransform::Create("Table", &content);
  // The same anchors, size and offset as the shaded table, so that the cards lie on it. They are
  // not its children, because the loot box and the can would then cover them.
  above.SetAnchors(upper, upper);
  above.SetSize({right, room});
  above.SetOffset({rightAt, -top - room / 2});
  view._cards = &TowerOfFortuneCardsView::Create(above);
  return view;
}

void TowerOfFortuneView::CreateHeader() {
  Image& header = theme::Pin(theme::CreatePanel(Content(), {},
                                                Surface({theme::Rgb(0xFF9B3B), theme::Rgb(0xD94A1A)}, 40)
                                                    .Border(8, theme::PaleGold)
                                                    .Base(10, theme::Rgb(0x2A0A66))
                                                    .Gloss(0.18f)),
                             {0.5f, 1}, {0, -134}, {1045, 236});
  header.GetObject().name = "TowerOfFortuneHeader";
  header.takesTouches = false;
  // Places are given by the middle: 310 with a width of 540 starts at 40, and so does the hint
  // below with 250 and 420, so the left edges line up.
  const auto line = [&](const theme::Lettering& lettering, float y, float height) -> Text& {
    return theme::Pin(theme::CreateText(header, "", lettering), {0, 1}, {310, y}, {540, height});
  };
  theme::Lettering title = theme::Caption(theme::Tone::Orange, 46).At(Align::Left).Capitals();
  title.look.fill = theme::PaleGold;
  _header = &header;
  _highlighted = &line(title, -66, 64);
  _normal = &line(theme::Caption(theme::Tone::Orange, 40).At(Align::Left), -124, 56);
  _hint = &theme::Pin(TowerOfFortuneScrollingTextView::Create(header), {0, 0}, {250, 47}, {420, 50});

  _prizes = &RectTransform::Create("Prizes", &header.GetTransform());
  _prizes->SetAnchors({1, 0}, {1, 1});
  _prizes->SetOffsets({-472, 0}, {-38, 0});
  _prizes->GetObject().Add<Row>(StackStyle{.spacing = 16, .align = 1});
}

// Call it once for a view: each call adds its prizes to the row without removing earlier ones, and
// premium colours are not taken back for another provider.
void TowerOfFortuneView::SetupHeader(const TowerOfFortuneProvider& provider) {
  constexpr core::Vector2 tile{134, 172}, outfit{200, 216};
  const metagame::TowerOfFortuneHeaderData data = provider.GetHeaderData();
  const bool isPremium = provider.IsPremiumEntry();
  for (const std::string& id : data.RewardIds) {
    if (_services->Configs->SkinsConfig->HasSkin(id)) {
      Image& skin = theme::CreateIcon(*_prizes, "");
      skin.GetObject().name = "Outfit";
      skin.GetRect().SetSize(outfit);
      // Without a picture the icon stays empty. The callback refers to an icon of this view, so
      // the view owns the subscription.
      if (const auto picture = _services->ItemAssets->GetSkinKeyVisualSprite(id))
        Own(picture->ApplyToCallback([&skin](const auto& sprite) { skin.sprite = sprite; }));
      continue;
    }
    RectTransform& place = RectTransform::Create("Prize", _prizes.Get());
    place.SetSize(tile);
    auto& prize = TowerOfFortuneRewardView::Create(place);
    prize.Setup(_services, id, 0);
    if (isPremium) prize.Gild(false);
  }
  if (!data.HighlightedTextKey.empty())
    Localizer::ApplyLocalization(_highlighted.Get(), data.HighlightedTextKey);
  else if (isPremium)
    Localizer::ApplyLocalization(_highlighted.Get(), "more_prizes_amount", {provider.GetEntryMultiplier()});
  else
    Localizer::ApplyLocalization(_highlighted.Get(), "exclusive_title");
  if (!data.NormalTextKey.empty())
    Localizer::ApplyLocalization(_normal.Get(), data.NormalTextKey);
  else
    Localizer::ApplyLocalization(_normal.Get(), "tower_of_fortune_level_guaranteed_rewards_message",
                                 {provider.GetNumberOfFloors()});
  if (!isPremium) return;
  Ground().surface.fill = {theme::Rgb(0x8A5A10), theme::Rgb(0x2A1204)};
  _header->surface.fill = theme::Tone::Gold.Fill();
  _highlighted->look.fill = core::Color::White;
  _hint->GetObject().Get<Image>()->surface.fill = {theme::Tone::Gold.dark, theme::Tone::Gold.foot};
  _lootBox->SetupPremiumLayout();
}

void TowerOfFortuneView::ShowHint(const TowerOfFortuneProvider& provider, const TowerOfFortuneFloor& floor) {
  const std::vector<TowerOfFortuneFloor> floors = provider.GetFloors();
  const auto next = std::find_if(floors.begin() + floor.DisplayFloorNumber + 1, floors.end(),
                                 [](const TowerOfFortuneFloor& other) { return other.Kind != Kind::Normal; });
  _hint->GetObject().SetActive(true);
  // The order matters: a last floor that is also special gets the text for the last floor, and a
  // special floor speaks of itself before any later one. With no special floor found ahead, the
  // hint is hidden.
  if (floor.DisplayFloorNumber == provider.GetNumberOfFloors())
    _hint->SetScrollingText(Localizer::Localize("lucky_can_machine_scrolling_text_last_lvl"));
  else if (floor.Kind != Kind::Normal)
    _hint->SetScrollingText(Localizer::Localize("lucky_can_machine_scrolling_text_is_jackpot_lvl"));
  else if (next != floors.end())
    _hint->SetScrollingText(
        Localizer::Localize("lucky_can_machine_scrolling_text", {next->DisplayFloorNumber}));
  else
    _hint->GetObject().SetActive(false);
}

// Sample loot for players who don't know the tower yet, as much as it usually gives.
static TowerOfFortuneProvider::Rewards SampleLoot(const Services& services) {
  using enum metagame::ItemRarity;
  TowerOfFortuneProvider::Rewards loot;
  loot[std::string(metagame::RewardIds::kHardCurrencyRewardId)] = 20;
  loot[std::string(metagame::RewardIds::kSoftCurrencyRewardId)] = 300;
  const auto rackets = services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::RACKET);
  // The first racket of a rarity stands for its cards, and a rarity without rackets is left out.
  // With both found, the loot has the amounts 20, 300, 4 and 2.
  for (const auto& [rarity, amount] : {std::pair(COMMON, 4), {RARE, 2}}) {
    const auto racket = std::ranges::find(
        rackets, rarity, [](const metagame::ItemConfig* card) { return card->MetagameInfo.Rarity; });
    if (racket != rackets.end()) loot[(*racket)->Id] = amount;
  }
  return loot;
}

void TowerOfFortuneView::UpdateFromProvider(const TowerOfFortuneProvider& provider,
                                            std::optional<int32_t> otherFloor) {
  const std::vector<TowerOfFortuneFloor> floors = provider.GetFloors();
  // The other floor is an index into the floors, and 0 is a valid one, since only its presence is
  // tested. An index out of range makes at() throw before the widgets have changed. The floor is
  // copied, as the animations read it later.
  _floor = otherFloor ? floors.at(size_t(*otherFloor)) : provider.GetCurrentFloor();
  _levels->Setup(floors, _floor.DisplayFloorNumber, *_assets);
  _can->Setup(_assets->LoadFloorLook(_floor.Kind), _floor.DisplayFloorNumber);
  Localizer::ApplyLocalization(_level.Get(), "tower_of_fortune_floor", {_floor.DisplayFloorNumber});
  ShowHint(provider, _floor);
  _lootBox->UpdateFromProvider(_services, otherFloor ? SampleLoot(_services) : provider.GetPendingRewards());
}

void TowerOfFortuneView::AnimateFloorsIn() { _levels->PlayEntryAnimation(); }

// The clearing, the opening and the dealing all follow _speed, which SetSpeed does not let fall
// below 1, so the division is not by zero. At speed 2 the clearing gets 0.175 instead of 0.35, and
// it is not awaited.
core::Task<> TowerOfFortuneView::PlayEntryAnimation(int cards) {
  const MetagameAudioCollection& audio = *_services->MetagameAudio;
  switch (_floor.Kind) {
    case Kind::Normal: audio.PlayTOFNormalCanOpening(); break;
    case Kind::Lucky: audio.PlayTOFJackpotCanOpening(); break;
    case Kind::SuperLucky: audio.PlayTOFSuperJackpotCanOpening(); break;
  }
  _cards->Clear(0.35f / _speed);  // gone before the next cards come out
  const core::Task<> opening = _can->PlayCanOpening(_speed);
  co_await opening;
  const core::Task<> dealing = _cards->PlayCardDistribution(_assets->LoadFloorLook(_floor.Kind),
                                                            _can->CardSpawnPosition(), cards, _speed);
  co_await dealing;
}

core::Task<> TowerOfFortuneView::TransitionNextLevel(const TowerOfFortuneProvider& provider,
                                                     std::optional<int32_t> otherFloor) {
  // The provider may be gone once the waits are over, which a plain reference could not tell.
  const core::Ref<const TowerOfFortuneProvider> tower = &provider;
  // Both tasks are made before either is awaited, and the floor changes only when both have ended,
  // so the can gets its new look after it has left.
  const core::Task<> leaving = _can->PlayLevelChangeOut(_speed),
                     climbing = _levels->TransitionNextLevel(_speed);
  co_await leaving;
  co_await climbing;
  if (!tower) co_return;
  UpdateFromProvider(*tower, otherFloor);
  const core::Task<> coming = _can->PlayLevelChangeIn(_speed);
  co_await coming;
}

}  // namespace ui
