/*
 * Draws the champion badge and the bar that shows how full it is. ChampionBadgeAssets::Of picks
 * the look for a level, and ChampionBadgeView::Setup combines that look with the player's picture
 * and name. The bar works in two steps: Setup stores the range and places the fixed marks, then
 * calls Show, which moves the filling and the balloon. Show may be called again by itself, for
 * instance for each frame of an animation, but it relies on the range from the last Setup.
 */
#include "ui/screens/offers/champion_badge_view.h"

#include "assets/bundles/asset_bundle_library.h"
#include "engine/core/fields.h"
#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/player_row.h"

// NameKey and Badge are required for each level; the other two may be left out.
FIELDS(ui::ChampionBadgeAssets::Look, {"NameKey", &R::NameKey},
       {"PlayerClassKey", &R::PlayerClassKey, json::Optional}, {"Badge", &R::Badge},
       {"Highlights", &R::Highlights, json::Optional})
FIELDS(ui::ChampionBadgeAssets, {"Levels", &R::Levels})

namespace ui {

using core::Vector2;
using theme::Tone;

ChampionBadgeAssets::Look ChampionBadgeAssets::Of(const Services& services, int32_t level) {
  const auto assets = services->AssetBundleLibrary->BundleViewObjects()->LoadAsset<ChampionBadgeAssets>(
      "ChampionBadgeAssets");
  // With 5 entries, level 7 gets index 4, the last look. A negative level turns into a huge size_t
  // and ends there too. An empty list makes `at` throw.
  return assets->Levels.at(std::min(size_t(level), assets->Levels.size() - 1));  // operators may add levels
}

// The badge

ChampionBadgeView& ChampionBadgeView::Create(theme::Parent parent, float size) {
  // Measures below are fractions of `size`, so the same code serves small and large badges: at 400
  // the glow is 600 wide and the picture 152.
  RectTransform& rect = RectTransform::Create("ChampionBadgeView", &parent.transform);
  rect.SetSize({size, size});
  auto& view = rect.GetObject().Add<ChampionBadgeView>();
  view._highlights = &theme::Place(theme::CreateIcon(rect, "glow"), {}, {size * 1.5f, size * 1.5f});
  view._badge = &theme::Place(theme::CreateIcon(rect, "crest"), {}, {size, size});
  view._picture = &theme::Place(PlayerPictureView::Create(rect, size * 0.38f), {0, size * 0.1f},
                                Vector2::One * size * 0.38f);
  view._picture->GetObject().Get<Image>()->takesTouches = false;
  constexpr float leastForWords = 200;  // smaller texts couldn't be read
  RectTransform& words = RectTransform::Create("Words", &rect);
  words.Fill();
  // Small badges get their texts as well, only under an inactive parent, so Setup can fill them
  // without asking for the size.
  words.GetObject().SetActive(size >= leastForWords);
  // `y` and `area` are fractions of the badge. At size 400, the level's -0.155 becomes -62 and its
  // area 280 by 44. Longer texts may shrink to half their size to fit.
  const auto text = [&](float y, Vector2 area, const theme::Lettering& lettering) {
    theme::Lettering fitting = lettering;
    fitting.style.leastScale = 0.5f;
    return &theme::Place(theme::CreateText(words, "", fitting), {0, y * size}, area * size);
  };
  theme::Place(theme::CreateIcon(words, "ribbon"), {0, -size * 0.17f}, {size * 0.98f, size * 0.161f});
  view._level = text(-0.155f, {0.7f, 0.11f}, theme::Caption(Tone::Red, size * 0.1f));
  view._name = text(-0.295f, {0.46f, 0.08f}, theme::Caption(Tone::Gold, size * 0.068f));
  // Names are chosen by players, so tags in them mustn't be treated as formatting.
  view._name->SetTags(false);
  view._class = text(0.335f, {0.4f, 0.07f}, theme::Caption(Tone::Gold, size * 0.055f));
  return view;
}

void ChampionBadgeView::Setup(const Services& services, const ChampionBadgeAssets::Look& look) {
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  // A badge sprite without a tone of its own falls back to gold.
  const Tone tone = art::ToneNamed(look.Badge).value_or(Tone::Gold);
  _badge->sprite = Sprites::Find(look.Badge);
  _highlights->GetObject().SetActive(look.Highlights);
  _picture->SetupPlayer(services);
  _picture->GetObject().Get<Image>()->surface.fill = tone.Fill();
  Localizer::ApplyLocalization(_level.Get(), ToUpper(Localizer::Localize(look.NameKey)));
  _name->SetText(player.Name());
  _class->GetObject().SetActive(!look.PlayerClassKey.empty());
  if (!look.PlayerClassKey.empty()) Localizer::ApplyLocalization(_class.Get(), look.PlayerClassKey);
  // Only these two follow the badge's tone; the level keeps the red caption given in Create.
  for (const auto& words : {_name, _class}) words->look.outlineColor = tone.line;
}

// The badge's gems

namespace {

constexpr float kBarHeight = 56, kLabelWidth = 196;

Fill Mixed(const Tone& from, const Tone& to, float way) {
  return {core::Lerp(from.light, to.light, way), core::Lerp(from.dark, to.dark, way)};
}

Image& CreateGems(theme::Parent parent, const char* name, float y, const Surface& surface) {
  Image& gems = theme::Place(theme::CreateLabel(parent, "gem", "", surface), {0, y}, {kLabelWidth, 54});
  gems.GetObject().name = name;
  return gems;
}

}  // namespace

ChampionBadgeProgressBarView& ChampionBadgeProgressBarView::Create(theme::Parent parent, float width) {
  RectTransform& rect = RectTransform::Create("ChampionBadgeProgressBarView", &parent.transform);
  rect.SetSize({width, Height});
  auto& view = rect.GetObject().Add<ChampionBadgeProgressBarView>();
  view._width = width;
  view._bar = &theme::Place(theme::CreateProgressBar(rect), {0, -6}, {width, kBarHeight});
  // Show picks the filling for a full bar itself.
  view._bar->full.reset();
  view._checkpoint = &theme::Place(theme::CreatePanel(rect, {}, Surface(core::Color::White, 4)), {0, -6},
                                   {8, kBarHeight + 16});
  view._checkpoint->takesTouches = false;
  view._minLabel = &CreateGems(rect, "MinGems", -64, Surface(core::Color::Clear));
  view._maxLabel = &CreateGems(rect, "MaxGems", -64, Surface(core::Color::Clear));
  view._balloon = &CreateGems(rect, "Gems", 58, theme::Chip);
  return view;
}

// Offsets count from the middle of the bar. At a width of 780 and a maximum of 1000, 300 gems give
// (0.3 - 0.5) * 780 = -156. Taking at least 1 as the maximum avoids a division by zero.
float ChampionBadgeProgressBarView::PlaceOf(float gems) const {
  return (core::Clamp01(gems / float(std::max(_maxGems, 1))) - 0.5f) * _width;
}

void ChampionBadgeProgressBarView::Setup(int32_t gems, int32_t minGems, int32_t maxGems) {
  // Both are stored first, because PlaceOf divides by _maxGems.
  _minGems = minGems;
  _maxGems = maxGems;
  // Keeps the labels from sticking out at the ends: at a width of 780 their centres stay within
  // 292 of the middle. A minimum of 50 out of 1000 puts the mark at -351 but its label at -292.
  // The bar must be at least kLabelWidth wide, as std::clamp needs ordered bounds.
  const float mostAside = (_width - kLabelWidth) / 2, checkpoint = PlaceOf(float(minGems));
  // If the gems can only be taken from a full badge, the mark would coincide with the end of the
  // bar, so the maximum's label suffices.
  const bool hasCheckpoint = minGems < maxGems;
  for (const auto& part : {_checkpoint, _minLabel}) part->GetObject().SetActive(hasCheckpoint);
  _checkpoint->GetRect().SetOffset({checkpoint, -6});
  _minLabel->GetRect().SetOffset({std::clamp(checkpoint, -mostAside, mostAside), -64});
  _maxLabel->GetRect().SetOffset({mostAside, -64});
  theme::CaptionOf(*_minLabel).SetText(core::FormatNumber(minGems, "N0"));
  theme::CaptionOf(*_maxLabel).SetText(core::FormatNumber(maxGems, "N0"));
  Show(float(gems), gems >= minGems ? 1 : 0);
}

void ChampionBadgeProgressBarView::Show(float gems, float readiness) {
  const float most = (_width - kLabelWidth) / 2;
  _bar->value = core::Clamp01(gems / float(std::max(_maxGems, 1)));
  // A full bar is gold whatever `readiness` says; below that, the colour goes from blue to green.
  _bar->filling.fill = _bar->value < 1 ? Mixed(Tone::Blue, Tone::Green, readiness) : Tone::Gold.Fill();
  _balloon->GetRect().SetOffset({std::clamp(PlaceOf(gems), -most, most), 58});
  // Fractions are cut off and the number stops at the maximum: 499.9 shows as 499, and 1200 out of
  // 1000 as 1000.
  theme::CaptionOf(*_balloon).SetText(core::FormatNumber(std::min(int32_t(gems), _maxGems), "N0"));
}

}  // namespace ui
