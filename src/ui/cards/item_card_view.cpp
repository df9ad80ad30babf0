/*
 * Draws the card of an item or a champion from a table that says, for each kind of card, which
 * parts it has. Build makes the extra parts once, on top of those of CardView. Setup stores the
 * card's data, clears the view through ShowBase and then switches on what the table row asks for.
 * Later updates and animations change the stored data and redraw from it, so they need a Setup
 * before them. Both animations share _counting, which lets ShowBase stop whichever is running.
 */
#include "ui/cards/item_card_view.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "foundation/time/trusted_clock.h"
#include "ui/cards/attribute_views.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using core::Color;
using metagame::ItemRarity;
using theme::Tone;

namespace {

// Icons and Values both leave out attributes that start at 0. Values is the only one that also
// writes the number beside the icon.
enum class Numbers : uint8_t {
  None,
  Icons,
  Values,
  All
};  // how attributes are shown; All: as icons, even those whose value is 0
// Words takes its text from footKey, so a row that uses it must give one.
enum class ItemFoot : uint8_t { None, Progress, Words, Level, SmallLevel, Copies, Name, Champion };

// One row of the table in PartsOf. The rows are filled by position, so a new field belongs at the
// end, with a default, or the values of all rows shift.
struct ItemParts {
  ItemCardKind kind;
  bool isNew, isEquipped, upgradeTag, name;
  Numbers attributes;
  ItemFoot foot;
  bool levelCap = false, star = false;
  const char *footKey = nullptr, *lockedKey = nullptr;  // lockedKey: text across the card; "": only a lock
};
// Finds the row by its kind, not by its place in the table. The result of the search is used
// unchecked, so a new ItemCardKind needs a row here.
const ItemParts& PartsOf(ItemCardKind kind) {
  using enum ItemCardKind;
  using Foot = ItemFoot;
  constexpr bool yes = true, no = false;
  static constexpr ItemParts kinds[] = {
      // isNew, isEquipped, upgradeTag, name
      {DeckInternal, yes, yes, yes, yes, Numbers::Values, Foot::Progress, yes},
      {DeckInternalLocked, no, no, yes, no, Numbers::None, Foot::Words, no, no, "card_unlocks_at", ""},
      {DeckPopup, yes, yes, yes, no, Numbers::All, Foot::Progress, yes},
      {DeckPopupInfo, no, no, yes, no, Numbers::Icons, Foot::Level},
      {DeckHome, yes, no, yes, yes, Numbers::Icons, Foot::Progress, yes},
      {Champion, yes, yes, yes, yes, Numbers::None, Foot::Champion, no, yes},
      {InUseChampion, no, no, no, yes, Numbers::None, Foot::Champion, no, yes, nullptr,
       "character_already_in_use_locked"},
      {EarlyAccessLockedChampion, no, no, no, yes, Numbers::None, Foot::None, no, no, nullptr,
       "early_access_card_locked"},
      {LockedChampion, no, no, no, yes, Numbers::None, Foot::Words, no, no, "card_unlocks_at", ""},
      {NotAvailableChampion, no, no, no, yes, Numbers::None, Foot::None, no, no, nullptr,
       "card_not_available"},
      {Shop, yes, no, no, yes, Numbers::Icons, Foot::Progress},
      {BagOpening, yes, no, yes, no, Numbers::Values, Foot::Progress},
      {Summary, yes, no, yes, yes, Numbers::Icons, Foot::Copies},
      {Profile, no, no, no, no, Numbers::Icons, Foot::Level, no, yes},
      {MatchLog, no, no, no, no, Numbers::None, Foot::SmallLevel, no, yes},
      {TowerOfFortuneItem, no, no, no, no, Numbers::None, Foot::Name},
      {Upgrade, no, no, yes, yes, Numbers::Icons, Foot::Progress, yes},
  };
  return *std::ranges::find(kinds, kind, &ItemParts::kind);
}

void SetActive(const core::Behaviour& part, bool active) { part.GetObject().SetActive(active); }

}  // namespace

void ItemCardView::Build() {
  CardView::Build();
  core::Transform& frame = Frame();
  _parts.Attributes = &theme::CreatePanel(frame, {}, Surface(theme::Night.WithAlpha(0.45f)));
  _parts.Attributes->takesTouches = false;
  _parts.Attributes->GetObject().Add<Row>(StackStyle{.spacing = 12});
  // Three attributes are the most that a card shows. ShowAttributes relies on the order inside a
  // cell: the icon is its first child, the text its second.
  for (int i = 0; i < 3; ++i) {
    RectTransform& cell = RectTransform::Create("attribute", &_parts.Attributes->GetTransform());
    cell.GetObject().Add<Row>(StackStyle{.spacing = 4});
    CreateAttributeIcon(cell, 42);
    theme::CreateText(cell, "", theme::Strong(Color::White, 30));
  }
  _parts.Star = &theme::Pin(theme::CreateIcon(frame, "star"), {1, 1}, {-50, -130}, {72, 72});
  _parts.Star->GetObject().name = "star";
  _parts.Cap = &theme::Pin(theme::CreatePanel(frame, {}, Surface(Tone::Orange.Fill(), 100).Border(4)), {0, 1},
                           {36, -94}, {62, 62});
  _parts.Cap->takesTouches = false;
  theme::CreateIcon(*_parts.Cap, "lock", 40);
  _parts.UpgradeTag =
      &theme::Pin(theme::CreatePanel(frame, {}, Surface(Tone::Green.Fill(), 100).Border(5).Shadow(8, 4)),
                  {1, 1}, {-14, -14}, {70, 70});
  _parts.UpgradeTag->takesTouches = false;
  theme::CreateIcon(*_parts.UpgradeTag, "agility", 56);
  // Hides the parts just made. _card still has its defaults here, so this leaves a blank common
  // card until Setup.
  ShowBase();
}

// Points the copied references at the clone's own parts, so that it doesn't change the card it was
// copied from. The copy constructor takes over nothing else of this class: a clone has no card
// data, audio or tween until it gets its own.
void ItemCardView::OnCloned(const core::Copies& copies) {
  CardView::OnCloned(copies);
  for (auto* part : {&_parts.Attributes, &_parts.UpgradeTag, &_parts.Star, &_parts.Cap}) copies.Follow(*part);
}
void ItemCardView::Setup(ItemCardKind kind, ItemCardInfo card) {
  using enum ItemCardKind;
  const ItemParts& parts = PartsOf(kind);
  _card = std::move(card);
  // A kind without the tag drops the flag itself, because ShowStateTag looks only at _card.
  _card.IsNew &= parts.isNew;
  _card.IsEquipped &= parts.isEquipped;
  // Has to come after _card is filled, as it draws the picture and the tag from it, and before the
  // next line, as it clears _allowsUpgradeTag.
  ShowBase();
  _allowsUpgradeTag = parts.upgradeTag && _card.CanUpgrade;

  if (_card.Forms) SetupDualCharacterEffect(*_card.Forms);
  // Where the foot is Progress, a string has its name there instead.
  if (parts.name && !_card.IsString) ShowName(_card.Name);
  if (parts.attributes != Numbers::None)
    ShowAttributes(parts.attributes == Numbers::Values, parts.attributes == Numbers::All);
  if (parts.star) SetActive(*_parts.Star, _card.IsStarChampion);
  if (parts.lockedKey)
    ShowLocked(
        *parts.lockedKey ? Localizer::Localize(parts.lockedKey, {_card.TourNumber}) : LocalizedString(),
        _card.IsLegendaryChampion ? LegendFill : LockedFill);
  // A card whose first level is also its last can't be upgraded, so its foot calls it a starter
  // card instead of giving a level.
  const auto showLevel = [&](const char* key) {
    const bool isStarter = _card.Level == 1 && _card.IsMaxLevel;
    ShowFoot(isStarter ? Localizer::Localize("starter_card_title") : Localizer::Localize(key, {_card.Level}));
  };
  switch (parts.foot) {
    case ItemFoot::None: break;
    case ItemFoot::Progress: ShowProgress(); break;
    case ItemFoot::Words: ShowFoot(Localizer::Localize(parts.footKey, {_card.TourNumber})); break;
    case ItemFoot::Level: showLevel("level_label"); break;
    case ItemFoot::SmallLevel:  // on small cards
      showLevel("level_small_label");
      theme::CaptionOf(Progress()).SetSize(64);
      break;
    case ItemFoot::Copies:
      ShowFoot(LocalizedString("x" + core::FormatNumber(_card.CopiesEarned, "N0")));
      break;
    case ItemFoot::Name: ShowFoot(_card.Name); break;
    case ItemFoot::Champion: ShowChampion(); break;
  }
  // The popup's row asks for no name, which leaves the place free for the level. ShowLevelCap may
  // then replace it, so it has to come later.
  if (kind == DeckPopup) ShowName(Localizer::Localize("level_label", {_card.Level}));
  // Follows the drawing of the foot, because a capped card outside popups overwrites it.
  if (parts.levelCap) ShowLevelCap(kind == DeckPopup || kind == Upgrade);
  if (kind == EarlyAccessLockedChampion) ShowEarlyAccess();
  if (kind == BagOpening) CountCopies();
  if (kind == Upgrade) SpendCopies();
  Arrange(_parts.Attributes.Get(), 54, /*isHead=*/_card.Rarity == ItemRarity::UNIQUE);
}

// Takes away all that an earlier Setup may have left, so a view can be used for one card after
// another. The tween is stopped first, because its steps write to _card, which already holds the
// new card's data.
void ItemCardView::ShowBase() {
  if (_counting) _counting->Kill();
  Reset(_card.Sprite, _card.IsLegendaryChampion ? LegendFill : RarityTone(_card.Rarity).Fill());
  SetActive(*_parts.Attributes, false);
  SetActive(*_parts.Star, false);
  SetActive(*_parts.Cap, false);
  _allowsUpgradeTag = _isReadyToUpgrade = false;
  // -1 keeps Update from showing a countdown. It also differs from any real number of seconds, so
  // the first ShowEarlyAccess draws its text even when 0 seconds are left.
  _secondsLeft = -1;
  ShowUpgradeTag(false);
  ShowStateTag();
}

// Champions, starter cards and cards without attributes return early, and their panel stays hidden
// as ShowBase left it.
void ItemCardView::ShowAttributes(bool withValues, bool always) {
  const bool isStarter = _card.Level == 1 && _card.IsMaxLevel;
  if (_card.Attributes.empty() || _card.Rarity == ItemRarity::UNIQUE || isStarter) return;
  bool any = false;
  // Goes through the cells, not the attributes, so that cells without an attribute are hidden,
  // too. With start values of 12, 0 and 5 and `always` off, the first and third cells are shown.
  for (size_t i = 0; core::Transform & cell : _parts.Attributes->GetTransform().Children()) {
    const ItemAttributeData* attribute = i < _card.Attributes.size() ? &_card.Attributes[i] : nullptr;
    const bool shown = attribute && (always || attribute->StartValue() > 0);
    cell.GetObject().SetActive(shown);
    any |= shown;
    // Counted before the `continue`, so that a hidden cell still uses up its attribute and the
    // next cell gets the right one.
    ++i;
    if (!shown) continue;
    ShowAttribute(*cell.Children()[0].GetObject().Get<Image>(), *attribute);
    Text& value = *cell.Children()[1].GetObject().Get<Text>();
    value.SetText(attribute->GetDisplayValue());
    SetActive(value, withValues);
  }
  SetActive(*_parts.Attributes, any);
}

// CountCopies and SpendCopies call this again as the numbers in _card change, so it works from
// _card alone.
void ItemCardView::ShowProgress() {
  if (_card.IsString) return ShowFoot(_card.Name);
  if (_card.Level == 1 && _card.IsMaxLevel) return ShowFoot(Localizer::Localize("starter_card_title"));
  ShowLevel(_card.Level);
  SetActive(Progress(), true);
  Progress().Setup(_card.CopiesOwned, _card.CopiesForUpgrade, _card.IsMaxLevel, _card.IsGemUpgrade);
  // With 10 copies needed, 9 owned give false and 10 give true. At the last level it is false
  // however many copies there are.
  _isReadyToUpgrade = !_card.IsMaxLevel && _card.CopiesOwned >= _card.CopiesForUpgrade;
  ShowUpgradeTag(_isReadyToUpgrade);
}

// Marks a champion, whose level is the cap for the other cards. Cards that have reached the cap show it in
// place of their copies. In popups, where copies can still be spent, the cap replaces the name.
void ItemCardView::ShowLevelCap(bool inPopup) {
  if (!_card.LevelCapByCharacter) return;
  if (_card.Rarity == ItemRarity::UNIQUE) return SetActive(*_parts.Cap, true);
  const int32_t cap = *_card.LevelCapByCharacter;
  // With a cap of 5, a card at level 5 is normally left alone and one at level 6 is marked. Under
  // the strict cap, level 5 is marked as well.
  if (_card.UseStrictLevelCap ? _card.Level < cap : _card.Level <= cap) return;
  const LocalizedString words("<sprite name=\"lock\"> " + Localizer::Localize("level_label", {cap}).Text);
  if (inPopup) return ShowName(words);
  ShowFoot(words);
  Progress().SetTone(Tone::Orange);
}

// Either value may be absent. Its part of the card then stays as ShowBase left it.
void ItemCardView::ShowChampion() {
  if (_card.ChampionLevel) ShowLevel(*_card.ChampionLevel);
  if (_card.Trophies)
    ShowFoot(LocalizedString((_card.IsGrandTour ? "<sprite name=\"crown\"> " : "<sprite name=\"trophy\"> ") +
                             core::FormatNumber(*_card.Trophies, "N0")));
}

// There is one tag for both states, and being new wins. Once UpdateNewState clears that, the
// equipped tag appears if the card has it.
void ItemCardView::ShowStateTag() {
  if (_card.IsNew) return Tag().Show("card_new_tag", Tone::Red);
  if (_card.IsEquipped) return Tag().Show("card_equipped_tag", Tone::Green);
  Tag().Hide();
}

// Unlike Setup, this and UpdateNewState don't ask the table, so they can show the tag on any kind
// of card.
void ItemCardView::UpdateEquippedState(bool isEquipped) {
  _card.IsEquipped = isEquipped;
  ShowStateTag();
}
void ItemCardView::UpdateNewState(bool isNew) {
  _card.IsNew = isNew;
  ShowStateTag();
}
// This tag and the one below aren't stored in _card. The next Setup, UpdateNewState or
// UpdateEquippedState replaces them.
void ItemCardView::SetAsFreeGift() { Tag().Show("shop_gift_title", Tone::Green); }
void ItemCardView::SetupAvailableUpgradesTag(int32_t upgrades) {
  Tag().Show(Localizer::Localize("deck_recommendation_card_available_upgrades", {upgrades}), Tone::Green);
}

// Without a cap, or with one above the level, the border turns white again, so the call can be
// repeated as the cap changes. A level equal to the cap is outlined even where ShowLevelCap needs
// the strict cap to mark it.
void ItemCardView::SetupCardCap(std::optional<int32_t> levelCap) {
  Frame().GetObject().Get<Image>()->surface.borderColor =
      levelCap && _card.Level >= *levelCap ? Tone::Orange.dark : Color::White;
}

// Sets up the bar again, which puts the copies back, so the cap has to be written over them once
// more. The upgrade tag and _isReadyToUpgrade stay as they are.
void ItemCardView::SetupGemUpgradeVisual(bool isGemUpgrade) {
  _card.IsGemUpgrade = isGemUpgrade;
  Progress().Setup(_card.CopiesOwned, _card.CopiesForUpgrade, _card.IsMaxLevel, isGemUpgrade);
  ShowLevelCap(/*inPopup=*/false);
}

void ItemCardView::CardActivateBadge(CardBadgeType badgeType, std::string_view badgeValue) {
  Badge().ActivateBadge(badgeType, badgeValue);
  ShowUpgradeTag(false);  // the badge is in the same corner
}

void ItemCardView::ShowUpgradeTag(bool shown) {
  Image& tag = *_parts.UpgradeTag;
  shown &= _allowsUpgradeTag;
  // A tag that is already up is left alone. CountCopies gets here for each new copy, and would
  // otherwise restart the entrance every time.
  if (shown && tag.GetObject().IsActiveSelf()) return;
  core::Transform& arrow = tag.GetTransform().Children()[0];
  // The bobbing below loops without end, so it has to be stopped when the tag is hidden or shown
  // anew.
  core::Tween::KillAll(tag);
  SetActive(tag, shown);
  if (!shown) return;
  tag.GetTransform().SetLocalScale(core::Vector3::Zero);
  TweenLocalScale(tag.GetTransform(), core::Vector3::One, 0.3f).Delayed(0.25f).Eased(core::Ease::OutBack);
  core::Tween::Run(tag, 0.45f,
                   [rect = RectTransform::Of(&arrow)->GetObject().Get<Image>()](float progress) {
                     rect->GetRect().SetOffset({0, core::Lerp(-5.f, 5.f, progress)});
                   })
      .Eased(core::Ease::InOutSine)
      .Looped(-1, core::Tween::Loop::BackAndForth);
}

// Runs in every Update, but writes the text only when the number of whole seconds has changed.
// Once the time is over, it stays at 0 and nothing more is written.
void ItemCardView::ShowEarlyAccess() {
  const int64_t left = std::max<int64_t>(
      0, _card.EarlyAccessEndDate.UnixSeconds() - foundation::AppDateTime::UtcNow().UnixSeconds());
  if (left == std::exchange(_secondsLeft, left)) return;
  ShowFoot(LocalizedString("<sprite name=\"clock\"> " + MetagameUtil::PrettyStringFromSeconds(left)));
}

void ItemCardView::Update() {
  if (_secondsLeft >= 0) ShowEarlyAccess();
}

// Expects CopiesOwned without the copies just earned. The start values are captured by value,
// because the steps overwrite CopiesOwned: with 3 owned and 5 earned, half way gives 5.5 copies
// and stores 5.
void ItemCardView::CountCopies() {
  const float owned = float(_card.CopiesOwned), earned = float(_card.CopiesEarned);
  if (earned <= 0) return;
  _counting = &core::Tween::Run(*this, 1.9f, [=, this](float progress) {
    const float copies = owned + earned * progress;
    // Only a new whole number counts, so a step between two copies makes no sound, and one that
    // passes several makes a single tick.
    if (const int32_t whole = int32_t(copies); whole > _card.CopiesOwned) {
      _card.CopiesOwned = whole;
      if (_audio) _audio->PlayUpgradePointTick();
      ShowProgress();
    }
    // The fraction moves the bar smoothly between whole copies. Once the card is ready for its
    // upgrade, the bar stays as ShowProgress set it.
    if (!_isReadyToUpgrade && !_card.IsMaxLevel) Progress().SetFillAmount(copies, _card.CopiesForUpgrade);
  });
}

// Empties the bar, then turns the card into that of the next level. With 12 copies owned and 10
// needed, the bar runs from 10 down to 0, and the new level starts with the 2 left over.
void ItemCardView::SpendCopies() {
  ShowUpgradeTag(false);
  const int32_t left = _card.CopiesOwned - _card.CopiesForUpgrade;
  _counting = &core::Tween::Run(*this, 2, [this](float progress) {
                 const float copies = float(_card.CopiesForUpgrade) * (1 - progress);
                 Progress().Setup(int32_t(copies), _card.CopiesForUpgrade, false, false);
                 Progress().SetFillAmount(copies, _card.CopiesForUpgrade);
               }).OnEnd([this, left] {
    ++_card.Level;
    _card.CopiesOwned = left;
    // The next quantity becomes the current one, and below 1 it marks the last level. All four
    // values must be set before ShowProgress reads them.
    _card.CopiesForUpgrade = _card.NextItemQuantityToUpgrade;
    _card.IsMaxLevel = _card.NextItemQuantityToUpgrade < 1;
    ShowProgress();
  });
}

// Serves both animations. It completes the tween instead of killing it, since SpendCopies raises
// the level only at the end.
void ItemCardView::AnimationUpgradeSkip() {
  if (_counting) _counting->Complete();
}

}  // namespace ui
